#pragma once

#include "KxCoreLib/text/KxString.h"

#include <array>

constexpr unsigned IIR_FILTER_MAX_STAGES = 10;

class CIIRFilterBase
{
public:
    virtual ~CIIRFilterBase() = default;
};

// A cascade of second-order sections that filters one channel. One thread at a time uses it. Until a design succeeds,
// samples pass unchanged.
class CIIRFilter : public CIIRFilterBase
{
public:
    enum Type
    {
        LOW_PASS_FIRST_ORDER = 0,
        LOW_PASS_2 = 1,   // Butterworth, by order
        LOW_PASS_4 = 2,
        LOW_PASS_6 = 3,
        LOW_PASS_8 = 4,
        HIGH_PASS_FIRST_ORDER = 5,
        HIGH_PASS_2 = 6,
        HIGH_PASS_4 = 7,
        HIGH_PASS_6 = 8,
        HIGH_PASS_8 = 9,
        PEAKING = 10,
        BAND_PASS = 11,
        LOW_SHELF = 12,
        HIGH_SHELF = 13,
        FIXED = 14,
        K_WEIGHTING = 15,   // of ITU-R BS.1770
        ALL_PASS = 16,
        CUSTOM_FILE = 17,
    };

    CIIRFilter();
    ~CIIRFilter() override;

    // Frequencies are in Hz, the gain in dB. An unchanged design keeps coefficients and history. A refused one leaves
    // the coefficients in use.
    bool Design(int nType, bool bReset, const KxString& customFile, double sampleRate, double frequency, double gain,
                double q);
    double Process(double x);
    void ProcessBlock(double* pFirst, size_t nSamples, ptrdiff_t nStride);   // in place
    void Reset();
    void Invalidate() { m_bDesigned = false; }
    void DumpCoefficients() const;

private:
    double ProcessDirectForm1(double x);
    template <unsigned STAGES>
    void ProcessDirectForm2(double* pFirst, size_t nSamples, ptrdiff_t nStride);

    bool m_bDesigned = false;
    int m_nType = -1;
    double m_sampleRate = 0;
    double m_frequency = 0;
    double m_gain = 0;
    double m_q = 0;
    KxString m_customFile;
    unsigned m_nStages = 0;
    bool m_bDirectForm2 = true;
    // The overall gain, then for each section a1, a2, b1, b2 in direct form II and b0, b1, b2, a1, a2 in direct form I.
    std::array<double, 5 * IIR_FILTER_MAX_STAGES + 1> m_coefficients = {1.0};
    // Two values back, latest first: of each section in direct form II; of the input and of each output in direct form
    // I.
    std::array<double, 2 * IIR_FILTER_MAX_STAGES + 2> m_state = {};
};

double QToBandwidth(double q);
