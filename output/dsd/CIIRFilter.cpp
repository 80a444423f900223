/*
 * Designs a cascade of filter sections from a type and its parameters and runs samples through it.
 * Design lets MakeCascade build the sections, either by powers of the delay or as analogue
 * prototypes, and one of the two Store functions turns them into the flat m_coefficients. That
 * choice also fixes which direct form ProcessBlock uses, and so how m_coefficients and m_state are
 * laid out. Design builds everything in locals and replaces the members once the result has proved
 * finite.
 */
#include "output/dsd/CIIRFilter.h"

#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

namespace
{

using std::numbers::pi;

// Values too small to hear would slow the processor down once they become denormal.
double FlushTiny(double value)
{
    // Doubles become denormal below about 2.2e-308, so a fading history reaches zero long before
    // that.
    return std::abs(value) < 1e-150 ? 0.0 : value;
}

// Numerator and denominator by rising powers: of the delay, or of s for an analogue prototype.
struct Section
{
    double b[3];
    double a[3];
};

// bPrototype tells which Store function understands the sections. A cascade without sections is
// valid and passes samples unchanged.
struct Cascade
{
    Section sections[IIR_FILTER_MAX_STAGES];
    unsigned nStages = 0;
    bool bPrototype = false;

    // Does not check for room: the built-in designs add four sections at most, and AddFromFile
    // tests the limit before each.
    void Add(const Section& section) { sections[nStages++] = section; }
};

bool IsHighPass(int nType)
{
    // Relies on the four types being consecutive in the enum. The first-order high-pass lies
    // outside the range and is not meant here.
    return nType >= CIIRFilter::HIGH_PASS_2 && nType <= CIIRFilter::HIGH_PASS_8;
}

void AddFirstOrder(Cascade& cascade, int nType, double sampleRate, double frequency)
{
    // The tangent makes up for the frequency warping of the bilinear transform. At a quarter of
    // the sample rate k is 1, so a1 is 0 and the low-pass becomes the mean of two neighbouring
    // samples.
    const double k = std::tan(pi * frequency / sampleRate);
    const double a1 = -(1 - k) / (1 + k);
    if (nType == CIIRFilter::LOW_PASS_FIRST_ORDER)
        cascade.Add({{k / (1 + k), k / (1 + k), 0}, {1, a1, 0}});
    else
        cascade.Add({{1 / (1 + k), -1 / (1 + k), 0}, {1, a1, 0}});
}

// An order of 2n is split into n sections that share the cut-off frequency and differ in their
// damping, the middle term of the denominator. The cut-off is 1 here; StorePrototype moves it to
// the real frequency.
void AddButterworth(Cascade& cascade, int nType)
{
    static constexpr double ORDER_2[] = {1.4142135624};
    static constexpr double ORDER_4[] = {0.7653668647, 1.847759065};
    static constexpr double ORDER_6[] = {0.5176380902, 1.4142135624, 1.9318516526};
    static constexpr double ORDER_8[] = {0.390180644, 1.111140466, 1.6629392246, 1.9615705608};
    static constexpr std::span<const double> ORDERS[] = {ORDER_2, ORDER_4, ORDER_6, ORDER_8};

    const bool bHighPass = IsHighPass(nType);
    cascade.bPrototype = true;
    // HIGH_PASS_6 is 8, and 8 - 6 = 2 picks ORDER_6 with its three sections. The numerator is 1
    // for a low-pass and s squared for a high-pass.
    for (double d1 : ORDERS[nType - (bHighPass ? CIIRFilter::HIGH_PASS_2 : CIIRFilter::LOW_PASS_2)])
        cascade.Add({{bHighPass ? 0.0 : 1.0, 0, bHighPass ? 1.0 : 0.0}, {1, d1, 1}});
}

void AddEqualizer(Cascade& cascade, int nType, double sampleRate, double frequency, double gain, double q)
{
    const double w = 2 * pi * frequency / sampleRate;
    const double c = std::cos(w);
    const double alpha = std::sin(w) / (2 * q);
    // The square root of the linear gain, since the peak and shelf formulas apply it twice: 6 dB
    // give 1.413 here and 1.995 in the filter.
    const double A = std::pow(10, gain / 40);
    // Used by the shelves alone, which treat a q above 5 as 5. The other types take q as it is,
    // through alpha.
    const double beta = 2 * std::sqrt(A) * std::sin(w) / (2 * std::min(q, 5.0));
    switch (nType)
    {
    case CIIRFilter::PEAKING:
        return cascade.Add({{1 + alpha * A, -2 * c, 1 - alpha * A}, {1 + alpha / A, -2 * c, 1 - alpha / A}});
    case CIIRFilter::BAND_PASS:
        // The gain is 1 at the centre frequency, whatever q is; the gain parameter has no effect.
        return cascade.Add({{alpha, 0, -alpha}, {1 + alpha, -2 * c, 1 - alpha}});
    case CIIRFilter::LOW_SHELF:
        return cascade.Add(
            {{A * ((A + 1) - (A - 1) * c + beta), 2 * A * ((A - 1) - (A + 1) * c), A * ((A + 1) - (A - 1) * c - beta)},
             {(A + 1) + (A - 1) * c + beta, -2 * ((A - 1) + (A + 1) * c), (A + 1) + (A - 1) * c - beta}});
    case CIIRFilter::HIGH_SHELF:
        return cascade.Add(
            {{A * ((A + 1) + (A - 1) * c + beta), -2 * A * ((A - 1) + (A + 1) * c), A * ((A + 1) + (A - 1) * c - beta)},
             {(A + 1) - (A - 1) * c + beta, 2 * ((A - 1) - (A + 1) * c), (A + 1) - (A - 1) * c - beta}});
    default:
        // ALL_PASS. The numerator is the denominator in reverse order, which leaves the level of
        // all frequencies alone and turns their phase.
        return cascade.Add({{1 - alpha, -2 * c, 1 + alpha}, {1 + alpha, -2 * c, 1 - alpha}});
    }
}

// These coefficients do not depend on the sample rate, so the response in Hz shifts in proportion
// to it. The first section carries the gain of the whole; the others start with 1.
void AddFixed(Cascade& cascade)
{
    cascade.Add({{0.6714714826143421, 0, 0}, {1, -0.855219, 0}});
    cascade.Add({{1, -1.818851873988273, 0.828002905238657}, {1, -1.737374, 0.758104}});
    cascade.Add({{1, -1.8703147300286238, 0.8823272144197961}, {1, -1.804714, 0.8264}});
    cascade.Add({{1, -1.9638172195444934, 0.984217182726433}, {1, -1.912458, 0.935593}});
}

// The two filters of BS.1770 are published for 48000 Hz only; these are their analogue forms.
void AddKWeighting(Cascade& cascade, double sampleRate)
{
    {
        // The first filter raises the highs by a factor of up to 1.585, or 4 dB, and leaves the
        // lows at 1. Its frequency is built into the constant, so the caller's frequency does not
        // shape it.
        const double k = std::tan(5284.078578647628 / sampleRate);
        const double q = 0.7071752369554196;
        const double high = 1.5848647011308556;
        const double band = 1.2587209302325617;
        const double a0 = k * k + k / q + 1;
        cascade.Add({{(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0},
                     {1, 2 * (k * k - 1) / a0, (k * k - k / q + 1) / a0}});
    }
    const double k = std::tan(119.8061151453059 / sampleRate);
    const double q = 0.5003270373238773;
    const double a0 = k * k + k / q + 1;
    // The high-pass that follows. Its numerator is not divided by a0, as in the published filter,
    // which makes the gain at the top of the band a0 instead of 1.
    cascade.Add({{1, -2, 1}, {1, 2 * (k * k - 1) / a0, (k * k - k / q + 1) / a0}});
}

// Takes a line such as "b1=0.5"; false when it is none.
bool ReadCoefficient(const KxString& line, Section& section)
{
    // The file's feedback terms have the opposite sign.
    struct CKey
    {
        const wchar_t* pText;
        double* pValue;
        double sign;
    };
    // A file's a1=1.8 is stored as -1.8, because the filter subtracts its feedback terms. The
    // table points into the caller's section and so is built anew for each call.
    const CKey KEYS[] = {
        {L"b0=", &section.b[0], 1}, {L"b1=", &section.b[1], 1},  {L"b2=", &section.b[2], 1},
        {L"a0=", &section.a[0], 1}, {L"a1=", &section.a[1], -1}, {L"a2=", &section.a[2], -1},
    };
    for (const CKey& key : KEYS)
    {
        if (!line.StartsWith(key.pText, true))
            continue;
        *key.pValue = key.sign * line.MidToEnd(3).ToDouble();
        return true;
    }
    // This ends the section in AddFromFile, for instance at the heading of the next one.
    return false;
}

// Reads blocks that begin with biquad1, biquad2 and so on, in this order. The first heading out of
// turn ends the reading, and a file that does not begin with biquad1 yields no section.
void AddFromFile(Cascade& cascade, const KxString& file)
{
    KxString text;
    text.LoadFromFile(file, TEXT_DETECT);
    text.ReplaceLineBreaks(false, L"\r\n");
    KxStringArray lines;
    lines.Split(text, L"\r\n");
    lines.RemoveEmpty();

    int nLine = 0;
    while (cascade.nStages < IIR_FILTER_MAX_STAGES && nLine < lines.GetCount() &&
           lines[nLine].StartsWith(FormatString(L"biquad%d", int(cascade.nStages) + 1), true))
    {
        // A coefficient that the block leaves out counts as 1, not as 0.
        Section section = {{1, 1, 1}, {1, 1, 1}};
        // Steps over the heading first and stops at the first line that is no coefficient, where
        // the outer loop looks for the next heading.
        for (nLine++; nLine < lines.GetCount() && ReadCoefficient(lines[nLine], section);)
            nLine++;
        cascade.Add(section);
    }
}

// The frequency limit holds for each type but FIXED, so K_WEIGHTING and CUSTOM_FILE also need a
// frequency below it, although they do not use it otherwise.
Cascade MakeCascade(int nType, const KxString& customFile, double sampleRate, double frequency, double gain, double q)
{
    Cascade cascade;
    // Above 99 % of half the sample rate there is nothing left to shape.
    if (nType != CIIRFilter::FIXED && frequency > 0.495 * sampleRate)
        return cascade;
    switch (nType)
    {
    case CIIRFilter::LOW_PASS_FIRST_ORDER:
    case CIIRFilter::HIGH_PASS_FIRST_ORDER:
        AddFirstOrder(cascade, nType, sampleRate, frequency);
        break;
    case CIIRFilter::PEAKING:
    case CIIRFilter::BAND_PASS:
    case CIIRFilter::LOW_SHELF:
    case CIIRFilter::HIGH_SHELF:
    case CIIRFilter::ALL_PASS:
        AddEqualizer(cascade, nType, sampleRate, frequency, gain, q);
        break;
    case CIIRFilter::FIXED:
        AddFixed(cascade);
        break;
    case CIIRFilter::K_WEIGHTING:
        AddKWeighting(cascade, sampleRate);
        break;
    case CIIRFilter::CUSTOM_FILE:
        AddFromFile(cascade, customFile);
        break;
    default:
        // What is left are the eight Butterworth types, since Design has refused numbers outside
        // the enum.
        AddButterworth(cascade, nType);
    }
    return cascade;
}

void StoreDirectForm1(const Cascade& cascade, double* pCoefficients)
{
    *pCoefficients++ = 1;
    for (const Section& s : std::span(cascade.sections, cascade.nStages))
    {
        // Division by a0 lets the filter do without it: b0=1 with a0=2 is stored as 0.5. An a0 of
        // 0 gives infinity or no number, which Design then refuses.
        for (double value : {s.b[0], s.b[1], s.b[2], s.a[1], s.a[2]})
            *pCoefficients++ = value / s.a[0];
    }
}

// The bilinear transform; k keeps the cut-off frequency where it is.
void StorePrototype(const Cascade& cascade, double k, double q, double* pCoefficients)
{
    // Slot 0 collects the gain of all sections, so that each b0 becomes 1 and need not be stored.
    double& gain = *pCoefficients++;
    gain = 1;
    for (const Section& s : std::span(cascade.sections, cascade.nStages))
    {
        // Replaces s by k(1 - d)/(1 + d), d being the delay, and multiplies out. For LOW_PASS_2 at
        // a quarter of the sample rate with a q of 0.7071, k is 1: n is 1, 2, 1 and d is 3.414, 0,
        // 0.586. That stores 0, 0.172, 2, 1 and a gain of 0.293.
        const double n0 = s.b[0] + s.b[1] * k + s.b[2] * k * k;
        const double n1 = 2 * s.b[0] - 2 * s.b[2] * k * k;
        const double n2 = s.b[0] - s.b[1] * k + s.b[2] * k * k;
        const double d0 = s.a[0] + s.a[1] / q * k + s.a[2] * k * k;
        const double d1 = 2 * s.a[0] - 2 * s.a[2] * k * k;
        const double d2 = s.a[0] - s.a[1] / q * k + s.a[2] * k * k;
        for (double value : {d1 / d0, d2 / d0, n1 / n0, n2 / n0})
            *pCoefficients++ = value;
        gain *= n0 / d0;
    }
}

bool IsWithin(double value, double minimum, double maximum)
{
    // No number fails both comparisons, so Design refuses it too.
    return value >= minimum && value <= maximum;
}

}   // namespace

CIIRFilter::CIIRFilter() = default;

CIIRFilter::~CIIRFilter() = default;

bool CIIRFilter::Design(int nType, bool bReset, const KxString& customFile, double sampleRate, double frequency,
                        double gain, double q)
{
    // Returns before bReset is looked at, so an unchanged design keeps its history even when a
    // reset is asked for. The file is compared by name; to read changed contents again, call
    // Invalidate first.
    if (m_bDesigned && nType == m_nType && sampleRate == m_sampleRate && frequency == m_frequency && gain == m_gain &&
        q == m_q && TextEqualsNoCase(customFile, m_customFile))
        return true;
    // After a refusal or Invalidate, the next design that succeeds starts with an empty history.
    bReset = bReset || !m_bDesigned;
    m_bDesigned = false;
    if (!IsWithin(nType, LOW_PASS_FIRST_ORDER, CUSTOM_FILE) || !IsWithin(sampleRate, 1000, 10000000) ||
        !IsWithin(frequency, 0, 10000000) || !IsWithin(gain, -1000, 1000) || !IsWithin(q, 0.01, 10000))
        return false;

    const Cascade cascade = MakeCascade(nType, customFile, sampleRate, frequency, gain, q);
    decltype(m_coefficients) coefficients = {};
    // The factor makes a q of 0.7071 count as 1, which leaves the Butterworth damping as it is. A
    // q of 1.4142 halves the damping of each section.
    if (cascade.bPrototype)
        StorePrototype(cascade, 1 / std::tan(pi * frequency / sampleRate), q * std::numbers::sqrt2,
                       coefficients.data());
    else
        StoreDirectForm1(cascade, coefficients.data());
    // A low-pass at 0 Hz or a file with an a0 of 0 would turn every sample into no number.
    if (!std::all_of(coefficients.begin(), coefficients.end(), [](double value) { return std::isfinite(value); }))
        return false;

    m_nType = nType;
    m_sampleRate = sampleRate;
    m_frequency = frequency;
    m_gain = gain;
    m_q = q;
    m_customFile = customFile;
    m_nStages = cascade.nStages;
    // Without sections the flag has no effect: ProcessBlock then multiplies by slot 0, which is 1.
    m_bDirectForm2 = cascade.bPrototype || cascade.nStages == 0;
    m_coefficients = coefficients;
    if (bReset)
        Reset();
    m_bDesigned = true;
    return true;
}

double CIIRFilter::Process(double x)
{
    // A direct form II block copies coefficients and history for each call, so long blocks cost
    // less per sample than this.
    ProcessBlock(&x, 1, 1);
    return x;
}

// The stride counts values, not bytes. To filter the right channel of interleaved stereo, pass the
// second value and a stride of 2.
void CIIRFilter::ProcessBlock(double* pFirst, size_t nSamples, ptrdiff_t nStride)
{
    // Direct form II is that of the Butterworth designs, which have up to four sections.
    switch (m_bDirectForm2 ? m_nStages : 0)
    {
    case 1:
        return ProcessDirectForm2<1>(pFirst, nSamples, nStride);
    case 2:
        return ProcessDirectForm2<2>(pFirst, nSamples, nStride);
    case 3:
        return ProcessDirectForm2<3>(pFirst, nSamples, nStride);
    case 4:
        return ProcessDirectForm2<4>(pFirst, nSamples, nStride);
    }
    for (; nSamples > 0; nSamples--, pFirst += nStride)
        *pFirst = m_nStages > 0 ? ProcessDirectForm1(*pFirst) : m_coefficients[0] * *pFirst;
}

// The output of one section is the input of the next, so they share their history. With two
// sections, m_state holds the input in 0 and 1, the first output in 2 and 3 and the second in 4
// and 5.
double CIIRFilter::ProcessDirectForm1(double x)
{
    const double* c = m_coefficients.data() + 1;
    double* pInput = m_state.data();
    for (unsigned s = 0; s < m_nStages; s++, c += 5)
    {
        double* pOutput = pInput + 2;
        const double y =
            FlushTiny(c[0] * x + c[1] * pInput[0] + c[2] * pInput[1] - c[3] * pOutput[0] - c[4] * pOutput[1]);
        // Moves the input's history alone. That of the output is still needed as it is by the next
        // section, which moves it as its own input.
        pInput[1] = pInput[0];
        pInput[0] = x;
        x = y;
        pInput = pOutput;
    }
    // No section follows to move the history of the last output.
    pInput[1] = pInput[0];
    pInput[0] = x;
    return x;
}

// With a fixed number of sections their history stays in registers, which halves the time of a sample.
template <unsigned STAGES>
void CIIRFilter::ProcessDirectForm2(double* pFirst, size_t nSamples, ptrdiff_t nStride)
{
    // The samples are doubles too, so a write through pFirst might change the members as far as
    // the compiler knows. Local copies spare it from reading them again.
    const auto c = m_coefficients;
    auto w = m_state;
    for (; nSamples > 0; nSamples--, pFirst += nStride)
    {
        double value = c[0] * *pFirst;
#pragma GCC unroll 4
        for (unsigned s = 0; s < STAGES; s++)
        {
            // The feedback comes first, then the feedforward from the same two old values; w may
            // move on only after both.
            const double next = value - c[4 * s + 1] * w[2 * s] - c[4 * s + 2] * w[2 * s + 1];
            value = next + c[4 * s + 3] * w[2 * s] + c[4 * s + 4] * w[2 * s + 1];
            w[2 * s + 1] = w[2 * s];
            w[2 * s] = next;
        }
        *pFirst = value;
    }
    // Writes the history back for the next block. Tiny values are flushed once a block here, not
    // at each sample.
    std::transform(w.begin(), w.end(), m_state.begin(), FlushTiny);
}

void CIIRFilter::Reset()
{
    // Silences what still rings from earlier samples; the coefficients stay.
    m_state = {};
}

void CIIRFilter::DumpCoefficients() const
{
    KxString text = L"const double aryCoefficients[(5 * IIR_FILTER_MAX_STAGES) + 1] = { ";
    // Writes out all slots, including the zeros of unused sections. Their order depends on the
    // direct form in use.
    for (double value : m_coefficients)
    {
        KxString number;
        number.SetDouble(16, false, 1, 0, value);
        text += number + L", ";
    }
    text.TrimRightChars(L", ");
    text += L" };";
    text.DebugOutput(true);
}

double QToBandwidth(double q)
{
    // The bandwidth in octaves; the factor is 2 / ln 2. A q of 1.4142 gives 1 octave. q must not
    // be 0.
    return std::asinh(1 / (2 * q)) * 2.8853900817779268;
}
