/*
 * Checks the arithmetic on large whole numbers, and the keys, signatures and encryption built on
 * it, against Python and OpenSSL. Numbers travel to those programs as hexadecimal text, so ToHex
 * and FromHex take part in nearly every check. Errors come in two ways: the arithmetic throws
 * BigNumError, which GetError turns into a code, while the functions for text and keys return the
 * code themselves, with 0 for success.
 */
#include "KxCoreLib/formats/KxBigNum.h"

#include <gtest/gtest.h>
#include <memory>
#include <string>

namespace
{

constexpr char HEX[] = "0123456789abcdef";

BigNum FromHex(const std::string& text)
{
    BigNum n;
    EXPECT_EQ(BigNumFromTextA(n, HEX, text.c_str()), 0);
    return n;
}

std::string ToHex(const BigNum& n)
{
    // The longest number used here has 1536 hexadecimal digits, which fits together with the
    // closing zero.
    char aText[2000];
    EXPECT_EQ(BigNumToText(n, HEX, aText, sizeof(aText)), 0);
    return aText;
}

// Gives the code of a thrown BigNumError, or 0 when nothing was thrown. Other exceptions pass
// through and fail the test.
template <class OPERATION>
int GetError(const OPERATION& operation)
{
    try
    {
        operation();
    }
    catch (const BigNumError& error)
    {
        return error.m_nCode;
    }
    return 0;
}

std::string ReadOutputOf(const std::string& command)
{
    std::string output;
    // The pointer closes the pipe and waits for the program on every way out. Its exit code is
    // lost, so callers must judge by the output.
    const std::unique_ptr<FILE, int (*)(FILE*)> pPipe(popen(command.c_str(), "r"), pclose);
    // An int keeps EOF apart from a byte of value 255, which a char could not.
    for (int ch; (ch = fgetc(pPipe.get())) != EOF;)
        output += char(ch);
    return output;
}

}   // namespace

TEST(BigNum, ArithmeticAgreesWithPython)
{
    // Random operands in all pairs of lengths, so that every path of the long division is taken.
    std::string script = "def h(n): return format(n, 'x')\n";
    // A fixed start gives the same operands in each run, so a failure can be repeated.
    uint32_t nState = 0;
    // The lengths grow by about a quarter, 1, 4, 8, 13 and so on, against divisors of 64, 97, 146
    // bits and up. Dividends shorter than the divisor are thus covered too.
    for (uint32_t nBits = 1; nBits <= 1500; nBits = nBits * 5 / 4 + 3)
        for (uint32_t nOther = 64; nOther <= 1500; nOther = nOther * 3 / 2 + 1)
        {
            BigNum a, b, product, quotient, remainder, power, x, y, gcd;
            BigNumRandom(a, nState, nBits, false);
            BigNumRandom(b, nState, nOther, nBits % 2);
            if (nOther % 3 == 0)   // leading words that make estimates fail
                b = FromHex("80000000" + std::string(nOther / 4, 'f'));
            BigNumMul(a, b, product);
            BigNumDivMod(a, b, quotient, remainder);
            BigNumExtendedGcd(a, b, x, y, gcd);
            BigNumModContext context;
            BigNumModContextInit(context, b);
            BigNum exponent;
            // The exponent is the 32 bits of the random state, which keeps the powers cheap here
            // and in Python.
            BigNumSetU64(exponent, nState);
            BigNumModExp(context, a, exponent, power);
            script += "a,b,e=0x" + ToHex(a) + ",0x" + ToHex(b) + ",0x" + ToHex(exponent) + "\n";
            script += "assert '" + ToHex(product) + "'==h(a*b)\n";
            script += "assert ('" + ToHex(quotient) + "','" + ToHex(remainder) + "')==(h(a//b),h(a%b))\n";
            script += "assert '" + ToHex(power) + "'==h(pow(a,e,b))\n";
            // Numbers have no sign, so the second factor is subtracted: for 7 and 5 the result
            // could be x = 3 and y = 4, as 21 - 20 = 1.
            script += "assert a*0x" + ToHex(x) + "-b*0x" + ToHex(y) + "==0x" + ToHex(gcd) + "==math.gcd(a,b)\n";
        }
    // The script goes through standard input because it may be too long for a command line. The
    // first assertion that fails ends Python with an error, which pclose returns.
    FILE* pPython = popen("python3 -c 'import math,sys; exec(sys.stdin.read())'", "w");
    fputs(script.c_str(), pPython);
    EXPECT_EQ(pclose(pPython), 0);
}

TEST(BigNum, KeysAndSignatures)
{
    uint32_t nState = 0;
    BigNumInitRandom(nState);
    auto pKey = std::make_unique<BigNumKey>();
    ASSERT_EQ(BigNumGenerateKeyPair(*pKey, 1024, nState), 0);
    // A composite number is answered with "is not prime", which does not contain the words
    // searched for.
    EXPECT_NE(ReadOutputOf("openssl prime -hex " + ToHex(pKey->p)).find("is prime"), std::string::npos);

    BigNum message, r, s;
    // With 1000 bits the message stays below the modulus of 1024 bits, so decryption can give it
    // back whole.
    BigNumRandom(message, nState, 1000, false);
    ASSERT_EQ(BigNumSign(*pKey, nState, message, r, s), 0);
    EXPECT_EQ(BigNumVerify(*pKey, message, r, s), 0);
    // Python checks the signature by its defining equation, g^m = y^r * r^s modulo p, and also
    // that y belongs to x.
    EXPECT_EQ(ReadOutputOf("python3 -c 'p,g,x,y,m,r,s=(int(t,16) for t in \"" + ToHex(pKey->p) + " " + ToHex(pKey->g) +
                           " " + ToHex(pKey->x) + " " + ToHex(pKey->y) + " " + ToHex(message) + " " + ToHex(r) + " " +
                           ToHex(s) + "\".split()); print(pow(g,x,p)==y and pow(g,m,p)==pow(y,r,p)*pow(r,s,p)%p)'"),
              "True\n");

    BigNum one, other, a, b;
    BigNumSetSmall(one, 1);
    BigNumAdd(message, one, other);
    EXPECT_EQ(BigNumVerify(*pKey, other, r, s), -1);
    BigNumAdd(s, one, other);
    EXPECT_EQ(BigNumVerify(*pKey, message, r, other), -1);
    // Adding p leaves r the same modulo p, yet a signature with r out of range must be refused.
    BigNumAdd(r, pKey->p, other);
    EXPECT_EQ(BigNumVerify(*pKey, message, other, s), -1);
    EXPECT_EQ(BigNumSign(*pKey, nState, pKey->p, r, s), BigNumError::NO_INVERSE);

    ASSERT_EQ(BigNumEncrypt(*pKey, nState, message, a, b), 0);
    ASSERT_EQ(BigNumDecrypt(*pKey, a, b, other), 0);
    EXPECT_EQ(ToHex(other), ToHex(message));
    // The call is handed the same key object, so nothing after it may rely on the old key.
    EXPECT_EQ(BigNumGenerateKeyPair(*pKey, 48, nState), BigNumError::SMALL_MODULUS);
}

TEST(BigNum, ErrorsAndText)
{
    BigNum one, two, zero, result;
    BigNumSetSmall(one, 1);
    BigNumSetSmall(two, 2);
    EXPECT_EQ(GetError([&] { BigNumSub(one, two, result); }), BigNumError::BELOW_ZERO);
    EXPECT_EQ(GetError([&] { BigNumDivMod(one, zero, result, result); }), BigNumError::DIVISION_BY_ZERO);
    // This is the largest number that fits: 1536 digits of four bits are 6144 bits, all set. One
    // shift, adding one or doubling must each be refused.
    BigNum full = FromHex(std::string(192 * 8, 'f'));
    EXPECT_EQ(GetError([&] { BigNumShiftLeft(full, 1); }), BigNumError::TOO_LARGE);
    EXPECT_EQ(GetError([&] { BigNumAddTo(full, one); }), BigNumError::TOO_LARGE);
    EXPECT_EQ(GetError([&] { BigNumMul(full, two, result); }), BigNumError::TOO_LARGE);
    EXPECT_EQ(BigNumFromText(result, HEX, std::wstring(1000000, 'f').c_str()), BigNumError::TOO_LARGE);

    EXPECT_EQ(BigNumFromText(result, HEX, L"12G"), BigNumError::NOT_A_DIGIT);
    EXPECT_EQ(BigNumFromText(result, "", L""), BigNumError::NOT_A_DIGIT);
    EXPECT_EQ(ToHex(zero), "0");
    char aText[3];
    BigNumSetSmall(result, 255);
    // "ff" needs three bytes with the closing zero, so two are too few and three are just enough.
    EXPECT_EQ(BigNumToText(result, HEX, aText, 2), BigNumError::SHORT_BUFFER);
    // A single digit gives no place values to write 255 with, and the call has to come back with
    // an error.
    EXPECT_EQ(BigNumToText(result, "1", aText, 3), BigNumError::SHORT_BUFFER);
    EXPECT_EQ(BigNumToText(result, HEX, aText, 3), 0);
    EXPECT_STREQ(aText, "ff");

    uint32_t nState = 0;
    // Asking for 33 bits sets bit 32 itself, not just some bits below it, and the last argument
    // makes the number odd.
    BigNumRandom(result, nState, 33, true);
    EXPECT_EQ(BigNumToU64(result) >> 32, 1u);
    EXPECT_EQ(BigNumToU64(result) & 1, 1u);
    // These products mark the limit of the search: 1999 is still found as a factor, while the next
    // primes, 2003 and 2011, are not.
    BigNumSetU64(result, 1999 * 2003);
    EXPECT_TRUE(BigNumHasSmallFactor(result));
    BigNumSetU64(result, 2003 * 2011);
    EXPECT_FALSE(BigNumHasSmallFactor(result));
}
