/*
 * Computes a short tune instead of reading it from a file. The constructor sets 16-bit stereo and
 * the length, ReadFrames walks m_nFrame through the tune, and GetSample adds up the notes that
 * have begun by that frame.
 */
#include "host/Melody.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace
{

constexpr int RATE = 48000;   // sound cards that mix several programs mostly run at this rate
constexpr int CHANNELS = 2;
constexpr double BEAT = 0.3;     // seconds
constexpr double DECAY = 0.35;   // seconds until a note has faded to a third

struct Note
{
    double fBeat;
    int nSemitones;   // above A at 440 Hz
};
constexpr Note NOTES[] = {{0, 3}, {1, 7}, {2, 10}, {3, 15}, {4, 12}, {5, 10}, {6, 7}, {7, 8}, {8, 5}, {9, 2}, {10, 3}};
// The last note starts at beat 10, so it has four beats, 1.2 seconds, to fade.
constexpr double LENGTH = 14 * BEAT;

}   // namespace

Melody::Melody()
{
    // Laid out without gaps like the first 16 bytes of a format chunk, which SetFormat expects.
    const struct
    {
        uint16_t nTag = KX_FORMAT_PCM, nChannels = CHANNELS;
        uint32_t nRate = RATE, nBytesPerSecond = RATE * CHANNELS * 2;
        uint16_t nBlockAlign = CHANNELS * 2, nBits = 16;
    } chunk;
    SetFormat(&chunk, sizeof chunk);
    m_nFrames = int64_t(LENGTH * RATE);
}

double Melody::GetSample(int64_t nFrame) const
{
    double sum = 0;
    for (const Note& note : NOTES)
    {
        const double fSeconds = double(nFrame) / RATE - note.fBeat * BEAT;
        if (fSeconds < 0)
            continue;
        // Twelve semitones double the frequency; 3 of them make about 523 Hz of 440.
        const double fPhase = 2 * M_PI * 440 * std::exp2(note.nSemitones / 12.0) * fSeconds;
        // Rises over 5 ms, since a sudden start would click.
        const double fAttack = std::fmin(1, fSeconds / 0.005);
        sum += fAttack * std::exp(-fSeconds / DECAY) * (std::sin(fPhase) + 0.3 * std::sin(2 * fPhase));
    }
    const double fFadeOut = std::fmin(1, double(m_nFrames - nFrame) / RATE / 0.05);
    // A note reaches 1.3 at most and falls to 0.42 of its strength within a beat, so the sum stays
    // below 2.3 and the result below 0.5, well inside 16 bits.
    return 0.2 * fFadeOut * sum;
}

int64_t Melody::ReadFrames(void* pBuffer, int64_t nFrames)
{
    int16_t* pSample = static_cast<int16_t*>(pBuffer);
    nFrames = std::min(nFrames, m_nFrames - m_nFrame);
    for (int64_t i = 0; i < nFrames; ++i, ++m_nFrame)
        for (int nChannel = 0; nChannel < CHANNELS; nChannel++)
            *pSample++ = int16_t(std::lrint(GetSample(m_nFrame) * INT16_MAX));
    return nFrames;
}
