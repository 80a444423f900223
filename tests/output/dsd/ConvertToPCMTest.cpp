/*
 * Checks the conversion of DSD bytes to samples and the pool that lends out its contexts. Convert
 * runs a whole block and gives one sample per byte; since a context remembers earlier input, the
 * tests clear it where a run has to start afresh. Results in pieces are compared exactly, those
 * for silence and full scale within small bounds.
 */
#include "output/dsd/ConvertToPCM.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

namespace
{

std::vector<double> Convert(dsd2pcm_ctx_s* pContext, const std::vector<uint8_t>& bytes, bool bLeastSignificantFirst)
{
    std::vector<double> samples(bytes.size());
    dsd2pcm_run(pContext, bytes.size(), bytes.data(), 1, bLeastSignificantFirst, samples.data(), 1);
    return samples;
}

}   // namespace

TEST(DsdToPcm, GivesTheSameSamplesInPieces)
{
    std::mt19937 random(1);
    std::vector<uint8_t> bytes(500), reversed(500);
    for (size_t i = 0; i < bytes.size(); i++)
    {
        bytes[i] = uint8_t(random());
        // Mirrors each byte, so 0x01 becomes 0x80. Read from the other end, it must give the same
        // samples.
        for (int nBit = 0; nBit < 8; nBit++)
            reversed[i] |= uint8_t((bytes[i] >> nBit & 1) << (7 - nBit));
    }
    dsd2pcm_ctx_s* pContext = dsd2pcm_new();
    const std::vector<double> whole = Convert(pContext, bytes, false);
    dsd2pcm_clear(pContext);
    EXPECT_EQ(Convert(pContext, reversed, true), whole);

    // Piece by piece into every second place, from every third byte; half-way on a copy.
    dsd2pcm_clear(pContext);
    std::vector<uint8_t> spread(3 * bytes.size());
    for (size_t i = 0; i < bytes.size(); i++)
        spread[3 * i] = bytes[i];
    std::vector<double> samples(2 * bytes.size());
    // Pieces grow from 0 bytes, so an empty run is covered too. After the piece of 31 bytes 496
    // are done, and the next is cut from 32 to 4.
    for (size_t nDone = 0, nPiece = 0; nDone < bytes.size(); nDone += nPiece++)
    {
        dsd2pcm_ctx_s* pCopy = dsd2pcm_copy(pContext);
        // The original is deleted at once, so the copy must hold the whole history itself.
        dsd2pcm_delete(std::exchange(pContext, pCopy));
        const size_t nCount = std::min(nPiece, bytes.size() - nDone);
        dsd2pcm_run(pContext, nCount, &spread[3 * nDone], 3, false, &samples[2 * nDone], 2);
    }
    for (size_t i = 0; i < bytes.size(); i++)
        ASSERT_EQ(samples[2 * i], whole[i]);
    dsd2pcm_delete(pContext);
}

TEST(DsdToPcm, SilenceAndFullScaleAreConstant)
{
    dsd2pcm_ctx_s* pContext = dsd2pcm_new();
    const std::vector<double> silence = Convert(pContext, std::vector<uint8_t>(40, 0x69), false);
    // The first samples still show the start of the filter; from 16 on they must be steady.
    for (size_t i = 16; i < silence.size(); i++)
        EXPECT_NEAR(silence[i], silence[16], 1e-15);
    EXPECT_NEAR(silence[16], 0, 1e-3);
    // Goes on with the same context, so the early samples still contain silence.
    const std::vector<double> full = Convert(pContext, std::vector<uint8_t>(40, 0xFF), false);
    EXPECT_NEAR(full[39], 1, 1e-2);
    EXPECT_EQ(full[39], full[16]);
    dsd2pcm_delete(pContext);
}

TEST(DsdToPcm, ThePoolKeepsThreeContexts)
{
    CDSDFile::CConvertToPCMContextPool pool;
    CDSDFile::CConvertToPCMContext* contexts[4];
    for (unsigned i = 0; i < 4; i++)
        contexts[i] = pool.Acquire(2, 352800, i + 2);
    EXPECT_NE(contexts[0]->m_filters[1], nullptr);
    EXPECT_EQ(contexts[3]->m_filters[1], nullptr) << "mode 5 has no filter";
    // The context for mode 5 is released first, so it is among the three that the pool keeps and
    // comes back below.
    for (CDSDFile::CConvertToPCMContext* pContext : {contexts[3], contexts[2], contexts[1], contexts[0]})
        pool.Release(pContext);
    EXPECT_EQ(pool.Acquire(2, 352800, 5), contexts[3]);
    CDSDFile::CConvertToPCMContext* pOther = pool.Acquire(1, 352800, 4);
    // Rate and mode match contexts[2], but that one was made for two channels.
    EXPECT_NE(pOther, contexts[2]);
    pool.Release(contexts[3]);
    pool.Release(pOther);
}
