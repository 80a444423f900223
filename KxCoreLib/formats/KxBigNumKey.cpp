/*
 * Signs, verifies, encrypts and decrypts by the ElGamal scheme modulo a prime p, with a secret x
 * and the public y = g^x mod p. BigNumGenerateKeyPair or BigNumSetKey has to come first, because
 * the powers run on key.m_context, which must belong to the same p. The operations work inside
 * Run, so a thrown BigNumError comes back as its code, and 0 means success.
 */
#include "KxCoreLib/formats/KxBigNum.h"

namespace
{

void Require(bool bCondition, BigNumError::Code nCode)
{
    if (!bCondition)
        throw BigNumError{nCode};
}

// Runs an operation on a key and turns what it throws into the result.
template <class OPERATION>
int Run(const OPERATION& operation)
{
    try
    {
        return operation();
    }
    catch (const BigNumError& error)
    {
        return error.m_nCode;
    }
}

BigNum GetMinusOne(const BigNum& n)
{
    BigNum result;
    BigNumSetSmall(result, 1);
    BigNumSub(n, result, result);
    return result;
}

BigNum Power(const BigNumKey& key, const BigNum& base, const BigNum& exponent)
{
    BigNum result;
    BigNumModExp(key.m_context, base, exponent, result);
    return result;
}

// A message of p or more would come back reduced modulo p. The length check protects DrawSecret:
// for 9 bits its length - 10 would be -1, a huge number as uint32_t.
void CheckMessage(const BigNumKey& key, const BigNum& message)
{
    Require(BigNumCompare(message, key.p) < 0, BigNumError::NO_INVERSE);
    Require(BigNumBitLength(key.p) > 9, BigNumError::BELOW_ZERO);
}

// The secret number of one signature or message, without common factors with the order.
BigNum DrawSecret(const BigNumKey& key, uint32_t& nState, const BigNum& order)
{
    // Being 10 bits shorter than p keeps the secret below the order. It is made odd because p - 1
    // is even for an odd prime, so an even number could not pass the test.
    BigNum secret;
    do
        BigNumRandom(secret, nState, uint32_t(BigNumBitLength(key.p) - 10), true);
    while (!BigNumIsCoprime(secret, order));
    return secret;
}

// (message - x r) / secret modulo the order
BigNum GetSecondHalf(const BigNumKey& key, const BigNum& message, const BigNum& r, const BigNum& secret,
                     const BigNum& order)
{
    // With order 22, x 6, r 17, message 3 and secret 7: taken is 102 mod 22 = 14, rest is 3 + 22 -
    // 14 = 11, the inverse of 7 is 19, and 209 mod 22 gives 11.
    BigNum taken;
    BigNumMul(key.x, r, taken);
    BigNumMod(taken, order, taken);
    BigNum rest = message;
    if (BigNumCompare(rest, taken) < 0)
        BigNumAddTo(rest, order);
    BigNumSubFrom(rest, taken);
    BigNum inverse;
    Require(BigNumModInverse(secret, order, inverse) == 0, BigNumError::NO_INVERSE);
    BigNumMul(rest, inverse, rest);
    BigNumMod(rest, order, rest);
    return rest;
}

bool IsWithin(const BigNum& n, const BigNum& limit)
{
    return n.m_nCount > 0 && BigNumCompare(n, limit) < 0;
}

}   // namespace

int BigNumGenerateKeyPair(BigNumKey& key, uint32_t nBits, uint32_t& nState)
{
    return Run(
        [&]
        {
            BigNumRandomPrime(nBits, key.p, nState);
            // For 512 bits, x and g get 503 to 511 bits each, so both stay below p, whose top bit
            // is set.
            BigNumRandom(key.x, nState, nBits - 1 - BigNumRandomWord(nState) % 9, false);
            BigNumRandom(key.g, nState, nBits - 1 - BigNumRandomWord(nState) % 9, false);
            BigNumModContextInit(key.m_context, key.p);
            key.y = Power(key, key.g, key.x);
            return 0;
        });
}

// A number the caller lacks may be zero: the operations that need x or y report KEY_INCOMPLETE,
// the others still work.
int BigNumSetKey(BigNumKey& key, const BigNum& p, const BigNum& g, const BigNum& x, const BigNum& y)
{
    return Run(
        [&]
        {
            BigNumModContextInit(key.m_context, p);   // first: a modulus that it refuses leaves the key as it was
            key.p = p;
            key.g = g;
            key.x = x;
            key.y = y;
            return 0;
        });
}

int BigNumSign(const BigNumKey& key, uint32_t& nState, const BigNum& message, BigNum& r, BigNum& s)
{
    return Run(
        [&]
        {
            Require(key.p.m_nCount > 0 && key.g.m_nCount > 0 && key.x.m_nCount > 0, BigNumError::KEY_INCOMPLETE);
            CheckMessage(key, message);
            const BigNum order = GetMinusOne(key.p);
            do
            {
                const BigNum secret = DrawSecret(key, nState, order);
                r = Power(key, key.g, secret);
                s = GetSecondHalf(key, message, r, secret, order);
            } while (s.m_nCount == 0);   // which no verifier accepts
            return 0;
        });
}

int BigNumVerify(const BigNumKey& key, const BigNum& message, const BigNum& r, const BigNum& s)
{
    return Run(
        [&]
        {
            Require(key.p.m_nCount > 0 && key.y.m_nCount > 0, BigNumError::KEY_INCOMPLETE);
            // Numbers out of range would let anybody build a signature that fulfils the equation.
            if (!IsWithin(r, key.p) || !IsWithin(s, GetMinusOne(key.p)))
                return -1;
            // Signing chose s so that x r + secret s equals the message modulo p - 1; hence y^r
            // r^s and g^message agree modulo p.
            BigNum product;
            BigNumModMul(key.m_context, Power(key, key.y, r), Power(key, r, s), product);
            return BigNumDiffers(product, Power(key, key.g, message));
        });
}

int BigNumEncrypt(const BigNumKey& key, uint32_t& nState, const BigNum& message, BigNum& a, BigNum& b)
{
    return Run(
        [&]
        {
            Require(key.p.m_nCount > 0 && key.g.m_nCount > 0 && key.y.m_nCount > 0, BigNumError::KEY_INCOMPLETE);
            CheckMessage(key, message);
            const BigNum secret = DrawSecret(key, nState, GetMinusOne(key.p));
            // This comes before a is written, so that the message is still intact if the caller
            // passes one object for both.
            BigNumModMul(key.m_context, message, Power(key, key.y, secret), b);
            a = Power(key, key.g, secret);
            return 0;
        });
}

int BigNumDecrypt(const BigNumKey& key, const BigNum& a, const BigNum& b, BigNum& message)
{
    return Run(
        [&]
        {
            Require(key.p.m_nCount > 0 && key.x.m_nCount > 0, BigNumError::KEY_INCOMPLETE);
            // a^x equals the y^secret that encryption multiplied in, so its inverse takes that
            // factor out. With p 23, b 13 and a^x 12, the inverse is 2 and 26 mod 23 gives the
            // message 3.
            BigNum inverse;
            Require(BigNumModInverse(Power(key, a, key.x), key.p, inverse) == 0, BigNumError::NO_INVERSE);
            BigNumModMul(key.m_context, b, inverse, message);
            return 0;
        });
}
