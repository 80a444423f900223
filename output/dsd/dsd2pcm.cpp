/*
 * Filters one-bit samples down to one double for every eight, over a window of twelve bytes that
 * is split at its middle into two words. dsd2pcm_run shifts each new byte into nRecent, passes the
 * sixth on to nOlder, and adds twelve entries of tables that GetTables computes once for all
 * contexts. The words stay in the context between calls, so a stream may be cut into runs of any
 * length without a seam.
 */
#include "output/dsd/dsd2pcm.h"

#include "output/dsd/DsdBits.h"

#include <cmath>
#include <cstdlib>

namespace
{

constexpr int TABLES = 6;

// One half of a symmetric low-pass filter of 96 taps, from the middle outwards.
constexpr double HALF_FILTER[8 * TABLES] = {
    0.09950731974056658,    0.09562845727714668,    0.08819647126516944,    0.07782552527068175,
    0.06534876523171299,    0.05172629311427257,    0.0379429484910187,     0.02490921351762261,
    0.0133774746265897,     0.003883043418804416,   -0.003284703416210726,  -0.008080250212687497,
    -0.01067241812471033,   -0.01139427235000863,   -0.0106813877974587,    -0.00900790507876605,
    -0.006828859761015335,  -0.004535184322001496,  -0.002425035959059578,  -0.0006922187080790708,
    0.0005700762133516592,  0.001353838005269448,   0.001713709169690937,   0.001742046839472948,
    0.001545601648013235,   0.001226696225277855,   0.0008704322683580222,  0.000538163620053565,
    0.000266446345425276,   7.002968738383528e-05,  -5.279407053811266e-05, -0.0001140625650874684,
    -0.0001304796361231895, -0.0001189970287491285, -9.396247155265073e-05, -6.577634378272832e-05,
    -4.07492895872535e-05,  -2.17407957554587e-05,  -9.163058931391722e-06, -2.017460145032201e-06,
    1.249721855219005e-06,  2.166655190537392e-06,  1.930520892991082e-06,  1.319400334374195e-06,
    7.410039764949091e-07,  3.423230509967409e-07,  1.244182214744588e-07,  3.130441005359396e-08,
};

// What a byte adds to the output, by its distance from the outer end of the filter.
struct Tables
{
    double value[TABLES][256];

    Tables()
    {
        for (int t = 0; t < TABLES; t++)
        {
            for (int e = 0; e < 256; e++)
            {
                // A set bit counts as 1 and a clear one as -1. Bit 7, the earliest, meets the tap
                // nearest the middle. The half filter sums to about 0.5, so an unbroken stream of
                // ones comes out near 1.0.
                double sum = 0;
                for (int m = 0; m < 8; m++)
                    sum = std::fma(e >> (7 - m) & 1 ? 1.0 : -1.0, HALF_FILTER[8 * t + m], sum);
                value[TABLES - 1 - t][e] = sum;
            }
        }
    }
};

const Tables& GetTables()
{
    static const Tables tables;
    return tables;
}

}   // namespace

dsd2pcm_ctx_s* dsd2pcm_new()
{
    dsd2pcm_ctx_s* pContext = static_cast<dsd2pcm_ctx_s*>(malloc(sizeof(dsd2pcm_ctx_s)));
    if (pContext)
        dsd2pcm_clear(pContext);
    return pContext;
}

void dsd2pcm_delete(dsd2pcm_ctx_s* pContext)
{
    free(pContext);
}

dsd2pcm_ctx_s* dsd2pcm_copy(const dsd2pcm_ctx_s* pContext)
{
    dsd2pcm_ctx_s* pCopy = dsd2pcm_new();
    if (pCopy)
        *pCopy = *pContext;
    return pCopy;
}

void dsd2pcm_clear(dsd2pcm_ctx_s* pContext)
{
    // The product repeats the idle byte through the word. The first sample after this still sees
    // eleven idle bytes, and the twelfth is the first to see none.
    pContext->nRecent = pContext->nOlder = 0x0101010101010101 * DSD_IDLE;
}

void dsd2pcm_run(dsd2pcm_ctx_s* pContext, size_t nSamples, const unsigned char* pSource, ptrdiff_t nSourceStride,
                 bool bLeastSignificantFirst, double* pDestination, ptrdiff_t nDestinationStride)
{
    const Tables& tables = GetTables();
    uint64_t nRecent = pContext->nRecent;
    uint64_t nOlder = pContext->nOlder;
    for (; nSamples > 0; nSamples--, pSource += nSourceStride, pDestination += nDestinationStride)
    {
        // The filter is symmetric: its older half reads the same tables with time reversed.
        nOlder = nOlder << 8 | DSD_REVERSED_BITS[nRecent >> 8 * (TABLES - 1) & 0xFF];
        // This has to follow the shift of nOlder, which needs the sixth byte before it moves up
        // out of reach.
        nRecent = nRecent << 8 | (bLeastSignificantFirst ? DSD_REVERSED_BITS[*pSource] : *pSource);
        double sum = 0;
#pragma GCC unroll 6
        // Entry i serves the two bytes equally far from the middle: for i = 0 the newest, and the
        // oldest in bits 40 to 47 of nOlder. The two stale bytes above those are never read.
        for (int i = 0; i < TABLES; i++)
            sum += tables.value[i][nRecent >> 8 * i & 0xFF] + tables.value[i][nOlder >> 8 * (TABLES - 1 - i) & 0xFF];
        *pDestination = sum;
    }
    pContext->nRecent = nRecent;
    pContext->nOlder = nOlder;
}
