#pragma once

#include <cstddef>
#include <cstdint>

// The converter of one channel from DSD to PCM at an eighth of the rate. One thread at a time uses it.
struct dsd2pcm_ctx_s
{
    uint64_t nRecent;   // the latest six bytes, the newest lowest
    uint64_t nOlder;    // the six before them, with their bits reversed
};

dsd2pcm_ctx_s* dsd2pcm_new();   // null when memory runs out
void dsd2pcm_delete(dsd2pcm_ctx_s* pContext);
dsd2pcm_ctx_s* dsd2pcm_copy(const dsd2pcm_ctx_s* pContext);
void dsd2pcm_clear(dsd2pcm_ctx_s* pContext);

// Turns each byte into one sample. The strides count elements.
void dsd2pcm_run(dsd2pcm_ctx_s* pContext, size_t nSamples, const unsigned char* pSource, ptrdiff_t nSourceStride,
                 bool bLeastSignificantFirst, double* pDestination, ptrdiff_t nDestinationStride);
