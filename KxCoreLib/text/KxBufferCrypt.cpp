#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/formats/KxBigNum.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <array>
#include <cryptopp/modes.h>
#include <cryptopp/twofish.h>
#include <openssl/sha.h>

namespace
{

constexpr int KEY_SIZE = 16;
constexpr int BLOCK_SIZE = CryptoPP::Twofish::BLOCKSIZE;
constexpr int PADDED_SIZE = 32;
constexpr char RADIX64[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constinit std::array<uint8_t, KEY_SIZE> g_defaultKey{};
constinit bool g_bHasDefaultKey = false;

// Runs one direction of the cipher over whole blocks in place.
template <class CIPHER, class CBC, class ECB>
void Process(const uint8_t* pKey16, bool bCBC, const KxString& ivText, uint8_t* pData, int64_t nBytes)
{
    CIPHER cipher(pKey16, KEY_SIZE);
    if (!bCBC)
    {
        ECB(cipher).ProcessData(pData, pData, size_t(nBytes));
        return;
    }
    // 16 characters are 16 bytes at least.
    const KxStringUTF8 start(ivText);
    CBC(cipher, reinterpret_cast<const uint8_t*>(start.GetText())).ProcessData(pData, pData, size_t(nBytes));
}

bool IsUsableStart(bool bCBC, const KxString& ivText)
{
    return !bCBC || ivText.GetLength() == BLOCK_SIZE;
}

constexpr std::array<uint64_t, 256> MakeCRCTable()
{
    constexpr uint64_t POLYNOMIAL = 0xD800000000000000;   // ISO 3309, reflected
    std::array<uint64_t, 256> aTable{};
    for (uint64_t n = 0; n < 256; n++)
    {
        uint64_t nEntry = n;
        for (int nBit = 0; nBit < 8; nBit++)
            nEntry = nEntry >> 1 ^ (nEntry & 1 ? POLYNOMIAL : 0);
        aTable[n] = nEntry;
    }
    return aTable;
}
constexpr std::array<uint64_t, 256> CRC_TABLE = MakeCRCTable();

KxString ToRadix64(const BigNum& number)
{
    char aText[1024];
    KxString text;
    if (BigNumToText(number, RADIX64, aText, sizeof(aText)) == 0)
        text.SetNarrow(aText);
    return text;
}

bool FromRadix64(const KxString& text, BigNum& number)
{
    return BigNumFromText(number, RADIX64, text) == 0;
}

}   // namespace

void KxBuffer::SetDefaultKey(const uint8_t* pKey16)
{
    std::copy_n(pKey16, KEY_SIZE, g_defaultKey.begin());
    g_bHasDefaultKey = true;
}

void KxBuffer::MakeKeyFromPassPhrase(const KxString& passPhrase, uint8_t* pKey16)
{
    FillFromSeed(pKey16, KEY_SIZE, passPhrase.GetHash32(true));
}

bool KxBuffer::GetKey(const KxString& passPhrase, uint8_t* pKey16)
{
    if (!passPhrase.IsEmpty())
        MakeKeyFromPassPhrase(passPhrase, pKey16);
    else if (g_bHasDefaultKey)
        std::copy_n(g_defaultKey.begin(), KEY_SIZE, pKey16);
    return !passPhrase.IsEmpty() || g_bHasDefaultKey;
}

bool KxBuffer::Encrypt(const KxString& passPhrase, const uint8_t* pKey16, bool bCBC, const KxString& ivText)
{
    using namespace CryptoPP;
    uint8_t aKey[KEY_SIZE];
    if (!IsUsableStart(bCBC, ivText) || (!pKey16 && !GetKey(passPhrase, aKey)))
        return false;
    PadToMultiple(PADDED_SIZE, 0, 0);
    if (m_nSize % PADDED_SIZE != 0)
        return false;
    Process<Twofish::Encryption, CBC_Mode_ExternalCipher::Encryption, ECB_Mode_ExternalCipher::Encryption>(
        pKey16 ? pKey16 : aKey, bCBC, ivText, m_pData, m_nSize);
    return true;
}

bool KxBuffer::Decrypt(const KxString& passPhrase, bool bCBC, const KxString& ivText)
{
    using namespace CryptoPP;
    uint8_t aKey[KEY_SIZE];
    if (!IsUsableStart(bCBC, ivText) || m_nSize % BLOCK_SIZE != 0 || !GetKey(passPhrase, aKey))
        return false;
    Process<Twofish::Decryption, CBC_Mode_ExternalCipher::Decryption, ECB_Mode_ExternalCipher::Decryption>(
        aKey, bCBC, ivText, m_pData, m_nSize);
    RemoveTail(m_nSize % PADDED_SIZE);
    return m_nSize > 0;
}

bool KxBuffer::GenerateKeyPair(KxString& p, KxString& g, KxString& x, KxString& y)
{
    constexpr uint32_t KEY_BITS = 1024;
    for (KxString* pText : {&p, &g, &x, &y})
        pText->Empty();
    uint32_t nState = 0;
    BigNumKey key;
    if (BigNumGenerateKeyPair(key, KEY_BITS, nState) != 0)
        return false;
    for (const BigNum* pNumber : {&key.p, &key.g, &key.x, &key.y})
        if (pNumber->m_nCount == 0 || pNumber->m_aWords[0] == 0)
            return false;
    p = ToRadix64(key.p);
    g = ToRadix64(key.g);
    x = ToRadix64(key.x);
    y = ToRadix64(key.y);
    return true;
}

bool KxBuffer::Sign(const KxString& p, const KxString& g, const KxString& x, KxString& r, KxString& s) const
{
    BigNum message, prime, base, secret, first, second;
    BigNumKey key;
    uint32_t nState = 0;
    if (!ToBigNum(message) || !FromRadix64(p, prime) || !FromRadix64(g, base) || !FromRadix64(x, secret) ||
        BigNumSetKey(key, prime, base, secret, BigNum()) != 0 || BigNumSign(key, nState, message, first, second) != 0)
        return false;
    r = ToRadix64(first);
    s = ToRadix64(second);
    return true;
}

bool KxBuffer::Verify(const KxString& p, const KxString& g, const KxString& y, const KxString& r,
                      const KxString& s) const
{
    BigNum message, prime, base, open, first, second;
    BigNumKey key;
    return ToBigNum(message) && FromRadix64(p, prime) && FromRadix64(g, base) && FromRadix64(y, open) &&
           FromRadix64(r, first) && FromRadix64(s, second) && BigNumSetKey(key, prime, base, BigNum(), open) == 0 &&
           BigNumVerify(key, message, first, second) == 0;
}

bool KxBuffer::ToBigNum(BigNum& number) const
{
    constexpr int64_t MAX_BYTES = 766;
    if (m_nSize > MAX_BYTES)
        return false;
    number.m_nCount = uint32_t(m_nSize / 4 + 1);
    std::fill_n(number.m_aWords, number.m_nCount, 0);
    for (int64_t n = 0; n <= m_nSize; n++)
        number.m_aWords[n / 4] |= uint32_t(n < m_nSize ? m_pData[n] : 1) << n % 4 * 8;
    return true;
}

void KxBuffer::GetSHA1(uint8_t* pDigest20) const
{
    SHA1(m_pData, size_t(m_nSize), pDigest20);
}

uint64_t KxBuffer::GetCRC64() const
{
    uint64_t nCRC = 0;
    for (int64_t n = 0; n < m_nSize; n++)
        nCRC = CRC_TABLE[(nCRC ^ m_pData[n]) & 0xFF] ^ nCRC >> 8;
    return nCRC;
}
