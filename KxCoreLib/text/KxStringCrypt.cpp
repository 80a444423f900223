/*
 * Encrypts and decrypts texts by way of a byte buffer, with the ciphertext as bytes or as Base64
 * text. The Base64 methods replace the text itself by the result. Both ways of decrypting meet in
 * DecryptBuffer, which empties the text on failure.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxBuffer.h"

#include <memory>

uint8_t* KxString::EncryptToBytes(unsigned* pSize, const KxString& passPhrase, bool bCBC, const KxString& ivText) const
{
    KxBuffer bytes;
    const bool bDone = bytes.SetText(m_pText) && bytes.Encrypt(passPhrase, nullptr, bCBC, ivText);
    if (pSize)
        *pSize = bDone ? unsigned(bytes.GetSize()) : 0;
    // The caller owns the bytes and frees them as an array, as EncryptToBase64 does through its
    // unique_ptr.
    return bDone ? bytes.CopyOut(nullptr) : nullptr;
}

bool KxString::EncryptToBase64(const KxString& passPhrase, bool bLineBreaks, bool bCBC, const KxString& ivText)
{
    unsigned nSize;
    const std::unique_ptr<uint8_t[]> pBytes(EncryptToBytes(&nSize, passPhrase, bCBC, ivText));
    // The text is the source of the encryption, so it may be replaced only now.
    SetBase64(pBytes.get(), nSize, bLineBreaks);
    return pBytes != nullptr;
}

bool KxString::DecryptBuffer(KxBuffer& cipher, const KxString& passPhrase, unsigned nEncoding, bool bCBC,
                             const KxString& ivText)
{
    if (cipher.Decrypt(passPhrase, bCBC, ivText))
        SetFromBuffer(cipher, nEncoding, false);
    else
        Empty();
    // False as well when the decryption succeeds but gives an empty text.
    return !IsEmpty();
}

bool KxString::DecryptBytes(const uint8_t* pBytes, int nCount, const KxString& passPhrase, unsigned nEncoding,
                            bool bCBC, const KxString& ivText)
{
    KxBuffer cipher;
    cipher.Set(pBytes, nCount);
    return DecryptBuffer(cipher, passPhrase, nEncoding, bCBC, ivText);
}

bool KxString::DecryptFromBase64(const KxString& passPhrase, unsigned nEncoding, bool bCBC, const KxString& ivText)
{
    // No ciphertext is no failure: the text stays empty.
    if (IsEmpty())
        return true;
    KxBuffer cipher;
    Base64ToBuffer(cipher);
    DecryptBuffer(cipher, passPhrase, nEncoding, bCBC, ivText);
    return true;   // a failure shows by the empty text
}
