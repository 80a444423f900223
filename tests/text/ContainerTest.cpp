/*
 * Tests the array, the owning pointers, the hash map and the quicksort by their visible results,
 * and where possible against the standard library's map and sort. Counted keeps a shared tally of
 * living objects, from which the ownership tests read lost or repeated deletions. NumberOrder
 * supplies the comparison for the sort tests. Random input comes from fixed seeds, so a failure
 * can be repeated.
 */
#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxQSort.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <map>
#include <random>
#include <set>
#include <vector>

using testing::ElementsAre;

namespace
{

// Elements go in one by one, so the capacity is what Add's growth steps give and not the exact
// count.
KxNumberArray<int> MakeArray(std::initializer_list<int> values)
{
    KxNumberArray<int> array;
    for (int nValue : values)
        array.Add(nValue);
    return array;
}

// Counts the living objects, so that a lost or a double deletion shows.
struct Counted
{
    explicit Counted(int nValue = 0) : m_nValue(nValue) { s_nAlive++; }
    ~Counted() { s_nAlive--; }
    Counted(const Counted&) = delete;

    int m_nValue;
    // Shared by the tests that use Counted, so each has to bring it back to 0 or the counts of the
    // next are wrong.
    static inline int s_nAlive = 0;
};

struct NumberOrder : IKxQSortCompare<int>
{
    // Compares instead of subtracting, as the difference of two distant numbers, such as INT_MIN
    // and 1, overflows.
    int Compare(const int* a, const int* b) override { return *a < *b ? -1 : *a > *b; }
};

}   // namespace

TEST(Array, GrowsInSteps)
{
    const struct
    {
        // With a step of 10 the result is the next multiple above the need, so 10 already gives
        // 20. With -1 the steps widen with the size: 5 gives 64, 257 gives 1024. Close to INT_MAX
        // both stop there instead of overflowing.
        int nGrowBy, nNeed, nCapacity;
    } cases[] = {{-1, 0, 4},
                 {-1, 4, 4},
                 {-1, 5, 64},
                 {-1, 257, 1024},
                 {-1, 65536, 65536},
                 {-1, 65537, 131073},
                 {-1, INT_MAX, INT_MAX},
                 {10, 9, 10},
                 {10, 10, 20},
                 {10, INT_MAX, INT_MAX}};
    for (const auto& c : cases)
    {
        KxNumberArray<int> array;
        array.SetGrowBy(c.nGrowBy);
        EXPECT_EQ(array.GetNextCapacity(c.nNeed), c.nCapacity) << c.nNeed;
    }
}

TEST(Array, InsertsAndRemovesWithinItsBounds)
{
    KxNumberArray<int> array = MakeArray({0, 1, 2, 3, 4});
    array.RemoveAt(-1, 1);
    array.RemoveAt(5, 1);
    array.RemoveAt(0, 0);
    EXPECT_EQ(array.GetCount(), 5);
    // Index plus count would overflow an int here, so the count has to be cut to the 3 elements
    // that follow.
    array.RemoveAt(2, INT_MAX);
    EXPECT_THAT(array, ElementsAre(0, 1));
    // Reads past the count up to the capacity: the slots given up must be zero again.
    EXPECT_TRUE(std::all_of(array.GetData() + 2, array.GetData() + array.GetCapacity(), [](int n) { return n == 0; }));
    // An index beyond the end appends without a gap, and a negative one inserts at the front.
    array.InsertAt(99, 7);
    array.InsertAt(-4, 8);
    EXPECT_THAT(array, ElementsAre(8, 0, 1, 7));
    array.SetSize(6);
    EXPECT_THAT(array, ElementsAre(8, 0, 1, 7, 0, 0));
    array.SetSize(1);
    EXPECT_THAT(array, ElementsAre(8));
}

TEST(Array, TakesItsOwnElements)
{
    KxNumberArray<int> array = MakeArray({1, 2, 3, 4});
    array.Add(array[0]);   // moves the block
    // Filling the block up forces the next insertion to move it, while its argument still refers
    // to an element in the old one.
    while (array.GetCount() < array.GetCapacity())
        array.Add(0);
    array.InsertAt(0, array[3]);
    EXPECT_EQ(array[0], 4);
    // The 1 added from array[0] stood at index 4 and has moved up by one.
    EXPECT_EQ(array[5], 1);
}

TEST(OwnedPtr, DeletesWhatItOwnsOnce)
{
    {
        Counted borrowed;
        KxOwnedPtr<Counted> pointer(&borrowed, 0);
        pointer.Set(new Counted, KxOwnedPtr<Counted>::OWNED);
        // The same object is set again. Deleting the old one first would leave the pointer
        // dangling.
        pointer.Set(pointer, KxOwnedPtr<Counted>::OWNED);
        EXPECT_EQ(Counted::s_nAlive, 2);
        // The single object goes and three come, which with the borrowed one makes 4. ARRAY is
        // needed because new[] has to be matched by delete[].
        pointer.Set(new Counted[3], KxOwnedPtr<Counted>::OWNED | KxOwnedPtr<Counted>::ARRAY);
        EXPECT_EQ(Counted::s_nAlive, 4);
    }
    EXPECT_EQ(Counted::s_nAlive, 0);
}

TEST(OwnedPtr, ArrayDeletesWhatItDrops)
{
    {
        KxOwnedPtrArray<Counted> array;
        array.Add(nullptr);
        for (int n = 1; n < 5; n++)
            array.Add(new Counted(n));
        // Deletes 1 and 2, which leaves null, 3 and 4, hence two living objects.
        array.RemoveAt(1, 2);
        EXPECT_EQ(Counted::s_nAlive, 2);
        array.SetAt(1, array[1], true);   // the same object: it stays
        EXPECT_EQ(array[1]->m_nValue, 3);
        array.SetAt(1, new Counted(9), true);
        EXPECT_EQ(Counted::s_nAlive, 2);
    }
    EXPECT_EQ(Counted::s_nAlive, 0);

    // This object isn't on the heap, so RemoveAll and the destructor both have to leave it alone.
    // The second Add gives the destructor something to leave.
    Counted kept;
    {
        KxOwnedPtrArray<Counted> array;
        array.SetOwner(false);
        array.Add(&kept);
        array.RemoveAll();
        array.Add(&kept);
    }
    EXPECT_EQ(Counted::s_nAlive, 1);
}

TEST(Map, AgreesWithAStandardMapThroughGrowthAndRemoval)
{
    KxMap<int, int, int, int> map;
    std::map<int, int> expected;
    std::mt19937 random(1);
    for (int n = 0; n < 20000; n++)
    {
        // Half of the keys are negative, which the hash has to turn into a valid bucket. Only 3000
        // keys for 20000 rounds make replacements and removals of present keys frequent.
        const int nKey = int(random() % 3000) - 1500;
        if (random() % 3 == 0)
            EXPECT_EQ(map.RemoveKey(nKey), expected.erase(nKey) == 1);
        else
            map.SetAt(nKey, expected[nKey] = n);
    }
    std::map<int, int> found;
    for (const auto& node : map)
        EXPECT_TRUE(found.emplace(node.m_key, node.m_value).second);
    EXPECT_EQ(found, expected);
    EXPECT_EQ(map.GetCount(), int(expected.size()));
}

TEST(Map, TableGrowsWithTheSeventeenthKey)
{
    KxUniqueList<int> set;
    // The table is made with the first key and not before. It keeps 7 buckets for up to 16 keys
    // and then takes 31.
    EXPECT_EQ(set.GetBucketCount(), 0);
    for (int n = 0; n < 16; n++)
        EXPECT_TRUE(set.Add(n));
    EXPECT_EQ(set.GetBucketCount(), 7);
    EXPECT_TRUE(set.Add(16));
    EXPECT_EQ(set.GetBucketCount(), 31);
    EXPECT_FALSE(set.Add(3));
    // Resizing with keys inside has to sort them into the new buckets, so 16 must still be found.
    set.InitHashTable(100, true);
    EXPECT_EQ(set.GetBucketCount(), 127);
    EXPECT_TRUE(set.Contains(16));
}

TEST(Map, PoolIsUsedAgainAfterClearing)
{
    KxUniqueList<unsigned long> set;
    set.UseBlockDataContainer(true, 65536);
    for (unsigned long n = 0; n < 50000; n++)
        set.Add(n * n);
    const int64_t nUsage = set.GetMemoryUsage();
    set.RemoveAll();
    EXPECT_FALSE(set.Contains(49));
    for (unsigned long n = 0; n < 50000; n++)
        set.Add(n * n + 1);
    // The second filling has as many keys as the first, so the cleared blocks have to be enough
    // for it.
    EXPECT_LT(set.GetMemoryUsage(), nUsage + 65536);   // no new block
    EXPECT_TRUE(set.Contains(49 * 49 + 1));
}

TEST(Map, OwningMapDeletesReplacedValuesOnce)
{
    {
        KxOwnedPtrMap<int, int, Counted> map;
        Counted* pFirst = new Counted(1);
        map.SetAt(1, pFirst);
        map.SetAt(1, pFirst);   // the same object: it stays
        EXPECT_EQ(map.Lookup(1)->m_value->m_nValue, 1);
        map.SetAt(1, new Counted(2));
        map.SetAt(2, new Counted(3));
        map.SetAt(3, nullptr);
        // Key 1 holds the object 2 and key 2 the object 3; key 3 holds null and counts for
        // nothing.
        EXPECT_EQ(Counted::s_nAlive, 2);
        EXPECT_TRUE(map.RemoveKey(2));
        EXPECT_EQ(Counted::s_nAlive, 1);
    }
    EXPECT_EQ(Counted::s_nAlive, 0);
}

TEST(Sort, OrdersLikeTheStandardSort)
{
    std::mt19937 random(2);
    NumberOrder order;
    // The counts cover the empty range and both sides of 16, and the few distinct values make long
    // runs of equal elements, alone and in sorted order.
    for (int nCount : {0, 1, 2, 3, 15, 16, 17, 100, 5000})
        for (int nValues : {1, 2, 10, INT_MAX})
            for (bool bSorted : {false, true})
            {
                std::vector<int> values(size_t(nCount), 0);
                for (int& nValue : values)
                    nValue = int(random() % unsigned(nValues));
                std::vector<int> expected = values;
                std::sort(expected.begin(), expected.end());
                if (bSorted)
                    values = expected;
                KxQSort<int>(&order).Sort(values.data(), nCount);
                EXPECT_EQ(values, expected) << nCount << " elements of " << nValues << " values";
            }
}

TEST(Sort, EndsWithAComparerThatContradictsItself)
{
    // Answers -1, 0 or 1 at random, so no order exists. The sort still has to end and stay inside
    // the array.
    struct : IKxQSortCompare<int>
    {
        int Compare(const int*, const int*) override { return int(m_random() % 3) - 1; }
        std::mt19937 m_random{3};
    } order;
    std::vector<int> values(3000);
    for (int n = 0; n < 3000; n++)
        values[size_t(n)] = n;
    KxQSort<int>(&order).Sort(values.data(), 3000);
    // The 3000 numbers were all different, so a smaller set means that one was overwritten by a
    // copy of another.
    EXPECT_EQ(std::set<int>(values.begin(), values.end()).size(), 3000u);
}

TEST(SortThreads, ShareTheWork)
{
    std::mt19937 random(4);
    NumberOrder order;
    // An error between threads may show in few runs only, hence the repetition. NumberOrder has no
    // state, so its calls can overlap.
    for (int nRun = 0; nRun < 20; nRun++)
    {
        std::vector<int> values(20000);
        for (int& nValue : values)
            nValue = int(random());
        std::vector<int> expected = values;
        std::sort(expected.begin(), expected.end());
        KxQSort<int>(&order, true).Sort(values.data(), int(values.size()));
        EXPECT_EQ(values, expected);
    }
}
