#pragma once

#include <algorithm>
#include <cstdint>

// Unsigned integers of up to 6144 bits, and on them prime numbers and the ElGamal scheme of public keys. A result may
// be one of its operands. Operations without a result code throw BigNumError; those on keys turn it into their result.

struct BigNum
{
    static constexpr uint32_t MAX_WORDS = 192;

    BigNum() = default;
    BigNum(const BigNum& src) { *this = src; }
    BigNum& operator=(const BigNum& src)
    {
        std::copy_n(src.m_aWords, src.m_nCount, m_aWords);
        m_nCount = src.m_nCount;
        return *this;
    }

    uint32_t m_aWords[MAX_WORDS];   // the least significant first; only those in use are set
    uint32_t m_nCount = 0;          // words in use, the top one never 0; 0 for the number 0
};

struct BigNumError
{
    enum Code : int
    {
        TOO_LARGE = 1,
        BELOW_ZERO = 2,   // also a modulus too short to sign or encrypt with
        DIVISION_BY_ZERO = 3,
        NOT_CONVERTIBLE = 5,
        SMALL_MODULUS = 7,
        SHORT_BUFFER = 8,
        NOT_A_DIGIT = 9,
        KEY_INCOMPLETE = 10,
        NO_INVERSE = 11,   // also a message that is not below the modulus
        NO_RANDOMNESS = 12,
    };
    int m_nCode;
};

// A modulus made ready for many reductions.
struct BigNumModContext
{
    BigNum m_modulus;
    BigNum m_shifted;   // the modulus with its top bit moved to the top of its word
    int m_nShift = 0;
};

// Signing needs p, g and x, verifying p, g and y. The context belongs to p.
struct BigNumKey
{
    BigNum p;   // the prime modulus
    BigNum g;   // the base
    BigNum x;   // the private exponent
    BigNum y;   // g^x mod p
    BigNumModContext m_context;
};

void BigNumClear(BigNum& n);
void BigNumCopy(const BigNum& source, BigNum& target);
void BigNumSetSmall(BigNum& n, uint16_t nValue);
void BigNumSetWord16(BigNum& n, uint16_t nValue);
void BigNumSetU64(BigNum& n, uint64_t nValue);
uint32_t BigNumToU32(const BigNum& n);
uint64_t BigNumToU64(const BigNum& n);
int BigNumBitLength(const BigNum& n);
int BigNumTopWordBits(const BigNum& n);
int BigNumCompare(const BigNum& a, const BigNum& b);
int BigNumIsEqual(const BigNum& a, const BigNum& b);   // -1 when equal, else 0
int BigNumDiffers(const BigNum& a, const BigNum& b);   // 0 when equal, else -1
void BigNumShiftLeft(BigNum& n, uint32_t nBits);
void BigNumShiftLeftIfSet(BigNum& n, uint32_t nBits);
void BigNumShiftRight(BigNum& n, uint32_t nBits);

void BigNumAdd(const BigNum& a, const BigNum& b, BigNum& result);
void BigNumAddTo(BigNum& a, const BigNum& b);
void BigNumSub(const BigNum& a, const BigNum& b, BigNum& result);
void BigNumSubFrom(BigNum& a, const BigNum& b);
void BigNumMulWord(const BigNum& a, uint32_t nWord, BigNum& result);
void BigNumMul(const BigNum& a, const BigNum& b, BigNum& result);
// Adds a x nWord to the words from the offset on, carrying as far as needed.
void BigNumMulAddWord(const BigNum& a, uint32_t nWord, uint32_t* pWords, uint32_t nOffset);
void BigNumDivMod(const BigNum& a, const BigNum& b, BigNum& quotient, BigNum& remainder);
void BigNumMod(const BigNum& a, const BigNum& b, BigNum& remainder);
void BigNumComplement(uint32_t* pWords, uint32_t nCount);
void BigNumPrint(const BigNum& n);

// The alphabet's length is the radix. Both answer 0 or an error code.
int BigNumFromText(BigNum& n, const char* pAlphabet, const wchar_t* pText);
int BigNumFromTextA(BigNum& n, const char* pAlphabet, const char* pText);
int BigNumToText(const BigNum& n, const char* pAlphabet, char* pBuffer, int nSize);

void BigNumModContextInit(BigNumModContext& context, const BigNum& modulus);
void BigNumModMul(const BigNumModContext& context, const BigNum& a, const BigNum& b, BigNum& result);
void BigNumModExp(const BigNumModContext& context, const BigNum& base, const BigNum& exponent, BigNum& result);
void BigNumGcd(const BigNum& a, const BigNum& b, BigNum& gcd);
bool BigNumIsCoprime(const BigNum& a, const BigNum& b);
// a x - b y = gcd, for a and b above 0.
void BigNumExtendedGcd(const BigNum& a, const BigNum& b, BigNum& x, BigNum& y, BigNum& gcd);
int BigNumModInverse(const BigNum& a, const BigNum& modulus, BigNum& result);   // 0, or an error code

// Randomness comes from the system. The state holds the last word drawn.
void BigNumSeedRandom(uint32_t& nState);
void BigNumInitRandom(uint32_t& nState);
uint32_t BigNumRandomWord(uint32_t& nState);
void BigNumRandom(BigNum& n, uint32_t& nState, uint32_t nBits, bool bMakeOdd);   // the top bit is always set
bool BigNumHasSmallFactor(const BigNum& n);
bool BigNumMillerRabin(const BigNum& n, int nRounds, uint32_t& nState);   // true: composite
bool BigNumIsComposite(const BigNum& n, uint32_t& nState);
void BigNumRandomPrime(uint32_t nBits, BigNum& n, uint32_t& nState);

// 0, or an error code.
int BigNumGenerateKeyPair(BigNumKey& key, uint32_t nBits, uint32_t& nState);
int BigNumSetKey(BigNumKey& key, const BigNum& p, const BigNum& g, const BigNum& x, const BigNum& y);
int BigNumSign(const BigNumKey& key, uint32_t& nState, const BigNum& message, BigNum& r, BigNum& s);
int BigNumVerify(const BigNumKey& key, const BigNum& message, const BigNum& r, const BigNum& s);   // -1: not genuine
int BigNumEncrypt(const BigNumKey& key, uint32_t& nState, const BigNum& message, BigNum& a, BigNum& b);
int BigNumDecrypt(const BigNumKey& key, const BigNum& a, const BigNum& b, BigNum& message);
