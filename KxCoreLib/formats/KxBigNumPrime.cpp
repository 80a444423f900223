/*
 * Builds modular powers, common divisors, inverses, random numbers and primes on the basic BigNum
 * arithmetic. A prime is found by drawing odd numbers until one passes trial division and then the
 * Miller-Rabin test. Random words come from the system through getrandom; the state passed along
 * merely receives the latest word and does not steer the next. Failures are thrown as BigNumError,
 * except that BigNumModInverse returns its code.
 */
#include "KxCoreLib/formats/KxBigNum.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <sys/random.h>
#include <utility>

namespace
{

constexpr int SMALL_PRIMES = 302;   // the odd ones below 2000

constexpr std::array<uint32_t, SMALL_PRIMES> FindSmallPrimes()
{
    std::array<uint32_t, SMALL_PRIMES> aPrimes{};
    int nFound = 0;
    for (uint32_t nCandidate = 3; nCandidate < 2000; nCandidate += 2)
    {
        bool bPrime = true;
        for (int n = 0; n < nFound && bPrime; n++)
            bPrime = nCandidate % aPrimes[size_t(n)] != 0;
        if (bPrime)
            aPrimes[size_t(nFound++)] = nCandidate;
    }
    return aPrimes;
}
constexpr std::array<uint32_t, SMALL_PRIMES> PRIMES = FindSmallPrimes();
// Proves that SMALL_PRIMES is the exact count: with a larger one the last slot would be 0, and a
// smaller one would not compile.
static_assert(PRIMES.back() == 1999);

bool IsOdd(const BigNum& n)
{
    return n.m_nCount > 0 && (n.m_aWords[0] & 1);
}

bool IsOne(const BigNum& n)
{
    return n.m_nCount == 1 && n.m_aWords[0] == 1;
}

uint32_t GetRemainder(const BigNum& n, uint32_t nDivisor)
{
    uint64_t nRest = 0;
    // Long division from the top word down. The rest is below a 32-bit divisor, so the rest and
    // the next word together fit into 64 bits.
    for (uint32_t nWord = n.m_nCount; nWord-- > 0;)
        nRest = (nRest << 32 | n.m_aWords[nWord]) % nDivisor;
    return uint32_t(nRest);
}

// Whether the base shows that the modulus, 1 above nOdd x 2^nTwos, is no prime.
bool IsWitness(const BigNumModContext& context, const BigNum& base, const BigNum& odd, int nTwos)
{
    BigNum one;
    BigNumSetSmall(one, 1);
    BigNum minusOne;
    BigNumSub(context.m_modulus, one, minusOne);
    BigNum power;
    BigNumModExp(context, base, odd, power);
    if (IsOne(power) || BigNumIsEqual(power, minusOne))
        return false;
    // Modulo a prime, only 1 and -1 have the square 1, so the squares must pass through -1 on
    // their way to 1. For 13, with 12 = 3 x 2^2 and base 2: 2^3 is 8 and its square 64 mod 13 is
    // 12, so 2 is no witness.
    for (int n = 1; n < nTwos; n++)
    {
        BigNumModMul(context, power, power, power);
        if (BigNumIsEqual(power, minusOne))
            return false;
    }
    return true;
}

}   // namespace

void BigNumModExp(const BigNumModContext& context, const BigNum& base, const BigNum& exponent, BigNum& result)
{
    BigNum square = base;
    BigNum power;
    BigNumSetSmall(power, 1);
    const int nBits = BigNumBitLength(exponent);
    const BigNum bits = exponent;
    // Goes through the exponent from its lowest bit. For 5, binary 101, it multiplies base and
    // base^4; an exponent of 0 leaves 1.
    for (int n = 0; n < nBits; n++)
    {
        if (bits.m_aWords[n / 32] >> n % 32 & 1)
            BigNumModMul(context, power, square, power);
        if (n + 1 < nBits)
            BigNumModMul(context, square, square, square);
    }
    result = power;
}

void BigNumGcd(const BigNum& a, const BigNum& b, BigNum& gcd)
{
    BigNum larger = a;
    BigNum smaller = b;
    while (smaller.m_nCount > 0)
    {
        // If a is the smaller one, the first round just exchanges the two: 12 and 18 become 18 and
        // 12, then 12 and 6, then 6 and 0.
        BigNumMod(larger, smaller, larger);
        std::swap(larger, smaller);
    }
    gcd = larger;
}

bool BigNumIsCoprime(const BigNum& a, const BigNum& b)
{
    BigNum gcd;
    BigNumGcd(a, b, gcd);
    return IsOne(gcd);
}

// Finds x and y, neither negative, with a x - b y = gcd; note the minus. For 3 and 7 the loop ends
// with factor 2, meant as -2, which becomes 7 - 2 = 5; then y is (15 - 1) / 7 = 2.
void BigNumExtendedGcd(const BigNum& a, const BigNum& b, BigNum& x, BigNum& y, BigNum& gcd)
{
    if (a.m_nCount == 0 || b.m_nCount == 0)
        throw BigNumError{BigNumError::DIVISION_BY_ZERO};
    const BigNum first = a;
    const BigNum second = b;
    // The factors of a alternate in sign from step to step, so that only their sizes are kept.
    BigNum rest = a, nextRest = b, factor, nextFactor;
    BigNumSetSmall(factor, 1);
    bool bNegative = false;
    while (nextRest.m_nCount > 0)
    {
        BigNum quotient;
        BigNumDivMod(rest, nextRest, quotient, rest);
        std::swap(rest, nextRest);
        BigNumMul(quotient, nextFactor, quotient);
        BigNumAddTo(factor, quotient);
        std::swap(factor, nextFactor);
        bNegative = !bNegative;
    }
    BigNum unused;
    if (bNegative)
    {
        BigNum period;   // x may change by this much
        BigNumDivMod(second, rest, period, unused);
        BigNumSub(period, factor, factor);
    }
    BigNum product;
    BigNumMul(first, factor, product);
    BigNumSubFrom(product, rest);
    BigNumDivMod(product, second, y, unused);
    x = factor;
    gcd = rest;
}

// Since a x - modulus y = 1, x is the inverse. A multiple of the modulus is caught first, as
// BigNumExtendedGcd throws on zero. The result holds an inverse only if 0 is returned.
int BigNumModInverse(const BigNum& a, const BigNum& modulus, BigNum& result)
{
    BigNum reduced;
    BigNumMod(a, modulus, reduced);
    if (reduced.m_nCount == 0)
        return BigNumError::NO_INVERSE;
    BigNum y, gcd;
    BigNumExtendedGcd(reduced, modulus, result, y, gcd);
    return IsOne(gcd) ? 0 : int(BigNumError::NO_INVERSE);
}

void BigNumSeedRandom(uint32_t& nState)
{
    BigNumRandomWord(nState);
}

void BigNumInitRandom(uint32_t& nState)
{
    BigNumSeedRandom(nState);
}

uint32_t BigNumRandomWord(uint32_t& nState)
{
    ssize_t nBytes;
    // A signal may interrupt the call before it delivers anything; that is no failure, so it is
    // repeated.
    do
        nBytes = getrandom(&nState, sizeof(nState), 0);
    while (nBytes < 0 && errno == EINTR);
    if (nBytes != sizeof(nState))
        throw BigNumError{BigNumError::NO_RANDOMNESS};   // a key must never come from anything weaker
    return nState;
}

void BigNumRandom(BigNum& n, uint32_t& nState, uint32_t nBits, bool bMakeOdd)
{
    if (nBits > BigNum::MAX_WORDS * 32)
        throw BigNumError{BigNumError::TOO_LARGE};
    n.m_nCount = (nBits + 31) / 32;
    if (nBits == 0)
        return;
    for (uint32_t nWord = 0; nWord < n.m_nCount; nWord++)
        n.m_aWords[nWord] = BigNumRandomWord(nState);
    // Gives the number exactly nBits bits. For 40 bits there are two words, and the upper one
    // keeps its bits 0 to 6 and gets bit 7 set.
    const uint32_t nTopBit = uint32_t(1) << (nBits - 1) % 32;
    uint32_t& nTopWord = n.m_aWords[n.m_nCount - 1];
    nTopWord = (nTopWord & (nTopBit - 1)) | nTopBit;
    n.m_aWords[0] |= bMakeOdd;
}

bool BigNumHasSmallFactor(const BigNum& n)
{
    return !IsOdd(n) ||
           std::any_of(PRIMES.begin(), PRIMES.end(), [&n](uint32_t nPrime) { return GetRemainder(n, nPrime) == 0; });
}

// True means composite; false means that no round found a witness. n must be above 1, or the
// halving below would never reach an odd number.
bool BigNumMillerRabin(const BigNum& n, int nRounds, uint32_t& nState)
{
    BigNumModContext context;
    BigNumModContextInit(context, n);
    BigNum odd;
    BigNumSetSmall(odd, 1);
    BigNumSub(n, odd, odd);
    int nTwos = 0;
    for (; !IsOdd(odd); nTwos++)
        BigNumShiftRight(odd, 1);
    for (; nRounds > 0; nRounds--)
    {
        BigNum base;
        BigNumSetSmall(base, uint16_t(BigNumRandomWord(nState) % 100 + 2));
        if (IsWitness(context, base, odd, nTwos))
            return true;
    }
    return false;
}

bool BigNumIsComposite(const BigNum& n, uint32_t& nState)
{
    return BigNumHasSmallFactor(n) || BigNumMillerRabin(n, 5, nState);
}

void BigNumRandomPrime(uint32_t nBits, BigNum& n, uint32_t& nState)
{
    // The limit also keeps candidates far above the table of small primes, where
    // BigNumHasSmallFactor would reject a prime as its own factor.
    if (nBits < 64)
        throw BigNumError{BigNumError::SMALL_MODULUS};
    do
        BigNumRandom(n, nState, nBits, true);
    while (BigNumIsComposite(n, nState));
}
