/*
 * Checks CIIRFilter by what comes out of it: its gain at chosen frequencies, its agreement with a
 * reference computed here, and exact sample values. Design picks a type and computes the
 * coefficients, Process and ProcessBlock run samples through them, and Reset clears the history
 * but not the design. The tests also pin down what survives a repeated or refused design, and how
 * sections are read from a text file.
 */
#include "output/dsd/CIIRFilter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <cstdlib>
#include <fstream>

namespace
{

// This is 1 / sqrt(2). A second-order low or high pass has a gain of Q at its corner, which makes
// -3.0103 dB here.
constexpr double BUTTERWORTH_Q = 0.7071067811865476;

// The gain of the filter at a frequency, taken from its impulse response.
double GetDecibels(CIIRFilter& filter, double sampleRate, double frequency)
{
    // The sum below is the Fourier transform of the impulse response at one frequency, so the
    // impulse must meet an empty history. At frequency 0 it is simply the sum of the response. The
    // filter is left with the history of this run.
    filter.Reset();
    std::complex<double> sum = 0;
    for (int i = 0; i < 400000; i++)
        sum += filter.Process(i == 0 ? 1 : 0) * std::polar(1.0, -2 * M_PI * frequency / sampleRate * i);
    return 20 * std::log10(std::abs(sum));
}

}   // namespace

TEST(IIRFilter, HasTheResponseOfItsType)
{
    struct Case
    {
        int nType;
        double sampleRate, frequency, gain, q;
        double probe, decibels;
    };
    // -3.0103 dB is half the power. For type 4, 9600 Hz lies two octaves above 2400: eighth order
    // gives 160 * log10(4) = 96.33 dB, and as digital frequencies go by tan(pi * f / rate), the
    // factor 4 becomes 4.0091 and the result 96.49. Types 12 and 13 have their full gain at one
    // end of the spectrum and none at the other; at its corner type 12 has half its decibels, -4.5
    // of -9.
    const Case CASES[] = {
        {0, 48000, 1000, 0, 1, 1000, -3.0103},
        {0, 48000, 1000, 0, 1, 20, 0},
        {1, 352800, 30000, 0, BUTTERWORTH_Q, 30000, -3.0103},
        {2, 352800, 30000, 0, BUTTERWORTH_Q, 30000, -3.0103},
        {2, 352800, 30000, 0, BUTTERWORTH_Q, 1000, 0},
        {3, 352800, 30000, 0, BUTTERWORTH_Q, 30000, -3.0103},
        {4, 352800, 24000, 0, BUTTERWORTH_Q, 24000, -3.0103},
        {4, 352800, 2400, 0, BUTTERWORTH_Q, 9600, -96.4886},   // 48 dB an octave
        {5, 48000, 1000, 0, 1, 1000, -3.0103},
        {6, 48000, 1000, 0, BUTTERWORTH_Q, 1000, -3.0103},
        {7, 48000, 1000, 0, BUTTERWORTH_Q, 20000, 0},
        {8, 48000, 1000, 0, BUTTERWORTH_Q, 1000, -3.0103},
        {9, 48000, 1000, 0, BUTTERWORTH_Q, 250, -96.4227},
        {10, 48000, 1000, 6, 2, 1000, 6},
        {10, 48000, 1000, 6, 2, 0, 0},
        {11, 48000, 1000, 0, 2, 1000, 0},
        {12, 48000, 1000, -9, 0.7, 0, -9},
        {12, 48000, 1000, -9, 0.7, 24000, 0},
        {12, 48000, 1000, -9, 0.7, 1000, -4.5},
        {13, 48000, 1000, 9, 0.7, 0, 0},
        {13, 48000, 1000, 9, 0.7, 24000, 9},
        {14, 44100, 0, 0, 1, 1000, -7.1643},
        {14, 44100, 0, 0, 1, 10000, -4.3070},
        {16, 48000, 1000, 0, 2, 1000, 0},
        {16, 48000, 1000, 0, 2, 1300, 0},
        {1, 48000, 23800, 0, BUTTERWORTH_Q, 23900, 0},   // nothing left to filter
    };
    for (const Case& test : CASES)
    {
        CIIRFilter filter;
        ASSERT_TRUE(filter.Design(test.nType, true, KxString(), test.sampleRate, test.frequency, test.gain, test.q));
        EXPECT_NEAR(GetDecibels(filter, test.sampleRate, test.probe), test.decibels, 0.01)
            << "type " << test.nType << " at " << test.probe << " Hz";
    }
}

// The table of ITU-R BS.1770 for 48000 Hz.
TEST(IIRFilter, WeighsLoudnessAsTheRecommendationSays)
{
    CIIRFilter filter;
    ASSERT_TRUE(filter.Design(15, true, KxString(), 48000, 0, 0, 1));
    // Both lists hold b0, b1, b2, a1, a2 with a0 = 1. They are valid for 48000 Hz only, so the
    // filter has to be designed for that rate.
    const double SHELF[] = {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
    const double HIGH_PASS[] = {1, -2, 1, -1.99004745483398, 0.99007225036621};
    double shelf[2][2] = {}, highPass[2][2] = {};
    auto run = [](const double* c, double(&state)[2][2], double x)
    {
        // state[0] holds the last two inputs and state[1] the last two outputs, the newer first.
        // Each exchange stores the new value and hands the old one down a place, so y must be
        // computed before them.
        const double y = c[0] * x + c[1] * state[0][0] + c[2] * state[0][1] - c[3] * state[1][0] - c[4] * state[1][1];
        state[0][1] = std::exchange(state[0][0], x);
        state[1][1] = std::exchange(state[1][0], y);
        return y;
    };
    for (int i = 0; i < 200; i++)
    {
        // The sine alone would test a single frequency; the extra 1 at every seventh sample brings
        // in many more.
        const double x = std::sin(i * 0.3) + (i % 7 == 0);
        EXPECT_NEAR(filter.Process(x), run(HIGH_PASS, highPass, run(SHELF, shelf, x)), 1e-12);
    }
}

TEST(IIRFilter, KeepsItsHistoryUntilTheDesignChanges)
{
    CIIRFilter filter;
    EXPECT_EQ(filter.Process(0.25), 0.25) << "not designed yet";
    // A type that is refused on a fresh filter leaves it passing samples on unchanged.
    EXPECT_FALSE(filter.Design(18, true, KxString(), 48000, 1000, 0, 1));
    EXPECT_EQ(filter.Process(0.25), 0.25);

    ASSERT_TRUE(filter.Design(2, true, KxString(), 352800, 30000, 0, BUTTERWORTH_Q));
    const double first = filter.Process(1);
    const double second = filter.Process(0);
    filter.Reset();
    EXPECT_EQ(filter.Process(1), first);
    // This comes between the two samples of an impulse response. Had the equal design cleared the
    // history, the next output would not be second.
    EXPECT_TRUE(filter.Design(2, true, KxString(), 352800, 30000, 0, BUTTERWORTH_Q));
    EXPECT_EQ(filter.Process(0), second) << "the same design again";

    struct Refused
    {
        double sampleRate, frequency, gain, q;
    };
    // Each line breaks one limit and keeps the other values ordinary. Comparisons with NAN are
    // false, so a check that only asks whether a value is too small or too large would let it in.
    for (const Refused& test : {Refused{500, 30, 0, 1},
                                {48000, -1, 0, 1},
                                {48000, 100, 1001, 1},
                                {48000, 100, 0, 0.005},
                                {48000, 0, 0, BUTTERWORTH_Q},
                                {NAN, 100, 0, 1}})
        EXPECT_FALSE(filter.Design(2, true, KxString(), test.sampleRate, test.frequency, test.gain, test.q));
    filter.Reset();
    EXPECT_EQ(filter.Process(1), first) << "a refused design leaves the coefficients";
}

TEST(IIRFilter, GivesTheSameSamplesInBlocks)
{
    for (int nType : {1, 2, 3, 4, 10, 14})
    {
        CIIRFilter single, block;
        for (CIIRFilter* pFilter : {&single, &block})
            ASSERT_TRUE(pFilter->Design(nType, true, KxString(), 48000, 1000, 6, BUTTERWORTH_Q));
        double samples[2 * 100], expected[100];
        // The samples take every second place, as one channel of an interleaved pair does, and the
        // single filter sees the same values one at a time.
        for (int i = 0; i < 100; i++)
            expected[i] = single.Process(samples[2 * i] = std::sin(i * 0.3));
        block.ProcessBlock(samples, 33, 2);
        // The second block starts at sample 33, which is index 66, and must go on with the history
        // the first one left. The comparison is exact, so both ways have to round alike.
        block.ProcessBlock(samples + 2 * 33, 67, 2);
        for (int i = 0; i < 100; i++)
            ASSERT_EQ(samples[2 * i], expected[i]) << "type " << nType;
    }
}

TEST(IIRFilter, ReadsSectionsFromAFile)
{
    char name[] = "/tmp/biquad-XXXXXX";
    // mkstemp puts the final name into the array and creates the file; its descriptor is not
    // needed, as the streams open the file by name.
    close(mkstemp(name));
    // The stream is a temporary, so the file is written and closed before Design reads it. The
    // text mixes line ends, upper and lower case, a decimal comma and a blank line. Section 4
    // comes after a gap in the numbers and must have no effect: no output below shows its factor
    // 9.
    std::ofstream(name) << "Biquad1\r\n\r\nb0=0,5\r\na0=2\r\nbiquad2\nB1=0\nb2=0\na1=0\na2=0\nbiquad4\nb0=9\n";
    CIIRFilter filter;
    ASSERT_TRUE(filter.Design(17, true, KxString(std::wstring(name, name + strlen(name)).c_str()), 48000, 0, 0, 1));
    // Missing coefficients are 1 and feed back with the opposite sign; the second section passes everything on.
    EXPECT_EQ(filter.Process(1), 0.25);
    // Divided by a0 = 2, the first section has b0 = 0.25 and 0.5 for the other four. The outputs
    // are 0.25, then 0.5 - 0.125 = 0.375, then 0.5 - 0.1875 - 0.125 = 0.1875.
    EXPECT_EQ(filter.Process(0), 0.5 - 0.5 * 0.25);
    EXPECT_EQ(filter.Process(0), 0.5 - 0.5 * 0.375 - 0.5 * 0.25);

    // Opening the file again empties it first. The coefficients are divided by a0, so a zero there
    // makes the design fail.
    std::ofstream(name) << "biquad1\na0=0\n";
    EXPECT_FALSE(
        CIIRFilter().Design(17, true, KxString(std::wstring(name, name + strlen(name)).c_str()), 48000, 0, 0, 1));
    unlink(name);
    // A file that cannot be found is no failure: the filter then passes everything on.
    ASSERT_TRUE(filter.Design(17, true, L"/nowhere/at/all", 48000, 0, 0, 1));
    EXPECT_EQ(filter.Process(0.25), 0.25);
}

TEST(IIRFilter, BandwidthOfQ)
{
    // A band one octave wide reaches from f / sqrt(2) to f * sqrt(2), a width of 0.7071 f, and f
    // divided by that is sqrt(2).
    EXPECT_NEAR(QToBandwidth(std::sqrt(2)), 1, 1e-12);
}
