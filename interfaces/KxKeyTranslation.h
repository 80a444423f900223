#pragma once

#include <cstdint>

// What a key means to windows. The messages of keys carry m_nKey: keys that print have the number of their place on a
// US keyboard, all others a keysym. Kept here so that whoever delivers keys and whoever reads them agree.
struct KxTranslatedKey
{
    static constexpr uint32_t NONE = uint32_t(-1);

    uint32_t m_nKey = NONE;
    uint32_t m_nCharacter = NONE;   // a code point
};

// Each key that types no letter: alone, then with Shift.
inline constexpr char KX_US_KEYS[] = "'\",<-_.>/?0)1!2@3#4$5%6^7&8*9(;:=+[{\\|]}`~";

// The character that the key of a printing character types without Shift; letters stay upper case. 0 for all others.
constexpr uint32_t GetUSKeyForChar(uint32_t nCharacter)
{
    if (nCharacter >= 'a' && nCharacter <= 'z')
        return nCharacter - 'a' + 'A';
    if (nCharacter >= 'A' && nCharacter <= 'Z')
        return nCharacter;
    for (int n = 0; KX_US_KEYS[n]; n++)
        if (uint32_t(KX_US_KEYS[n]) == nCharacter)
            return uint32_t(KX_US_KEYS[n & ~1]);
    return 0;
}

constexpr uint32_t GetUSKeyNumber(uint32_t nCharacter)
{
    struct CNumber
    {
        char m_chKey;
        uint8_t m_nNumber;
    };
    constexpr CNumber NUMBERS[] = {{';', 186}, {'=', 187}, {',', 188},  {'-', 189}, {'.', 190}, {'/', 191},
                                   {'`', 192}, {'[', 219}, {'\\', 220}, {']', 221}, {'\'', 222}};
    const uint32_t nKey = GetUSKeyForChar(nCharacter);
    for (const CNumber& number : NUMBERS)
        if (uint32_t(number.m_chKey) == nKey)
            return number.m_nNumber;
    return nKey;
}

// nTyped is the character that the key typed as the keyboard is set, or NONE.
constexpr KxTranslatedKey TranslateKeysym(uint32_t nKeysym, uint32_t nTyped)
{
    struct CKey
    {
        uint16_t m_nFirst;
        uint16_t m_nLast;
        uint16_t m_nKey;   // of the first; the others follow it
    };
    // Keypad and side variants count as the plain key. Page up and down have the numbers of the keypad.
    constexpr CKey KEYS[] = {
        {0xFE03, 0xFE03, 0xFE03},                             // level 3
        {0xFE20, 0xFE20, 0xFF09},                             // left tab
        {0xFE34, 0xFE34, 0xFF0D},                             // enter
        {0xFF08, 0xFF09, 0xFF08},                             // backspace, tab
        {0xFF0A, 0xFF0A, 0xFF0D},                             // line feed
        {0xFF0D, 0xFF0D, 0xFF0D},                             // return
        {0xFF1B, 0xFF1B, 0xFF1B},                             // escape
        {0xFF50, 0xFF54, 0xFF50},                             // home, left, up, right, down
        {0xFF55, 0xFF56, 0xFF9A},                             // page up and down
        {0xFF57, 0xFF57, 0xFF57},                             // end
        {0xFF63, 0xFF63, 0xFF63},                             // insert
        {0xFF67, 0xFF67, 0xFF67},                             // menu
        {0xFF6A, 0xFF6A, 0xFF6A},                             // help
        {0xFF89, 0xFF89, 0xFF09},                             // keypad: tab
        {0xFF8D, 0xFF8D, 0xFF0D},                             // enter
        {0xFF95, 0xFF99, 0xFF50},                             // home, left, up, right, down
        {0xFF9A, 0xFF9B, 0xFF9A},                             // page up and down
        {0xFF9C, 0xFF9C, 0xFF57},                             // end
        {0xFF9F, 0xFF9F, 0xFFFF},                             // delete
        {0xFFBE, 0xFFD5, 0xFFBE},                             // F1 to F24
        {0xFFE1, 0xFFE1, 0xFFE1},                             // shift
        {0xFFE2, 0xFFE2, 0xFFE1}, {0xFFE3, 0xFFE3, 0xFFE3},   // control
        {0xFFE4, 0xFFE4, 0xFFE3}, {0xFFE9, 0xFFE9, 0xFF67},   // alt
        {0xFFEA, 0xFFEA, 0xFF67}, {0xFFFF, 0xFFFF, 0xFFFF},   // delete
    };
    constexpr uint32_t AUDIO_PLAY = 0x1008FF14;
    constexpr uint32_t AUDIO_STOP = 0x1008FF15;

    if (nKeysym > 32 && nKeysym < 127)
        return {GetUSKeyNumber(nKeysym), nKeysym};
    if (nKeysym == ' ' || nKeysym == 0xFF80)   // also of the keypad
        return {' ', ' '};
    if (nKeysym >= 0xFFAA && nKeysym <= 0xFFB9 && nKeysym != 0xFFAC)   // the keypad's "*+-./" and digits
        return {nKeysym, nKeysym - 0xFFAA + '*'};
    for (const CKey& key : KEYS)
        if (nKeysym >= key.m_nFirst && nKeysym <= key.m_nLast)
            return {nKeysym - key.m_nFirst + key.m_nKey, KxTranslatedKey::NONE};
    switch (nKeysym)
    {
    case 0xFF14:   // locks and the desktop's own keys
    case 0xFF7F:
    case 0xFFE5:
    case 0xFFE6:
    case 0xFFEB:
    case 0xFFEC:
        return {};
    case 0xFF69:   // cancel
        return {AUDIO_STOP, KxTranslatedKey::NONE};
    case 0x1008FF31:   // pause
        return {AUDIO_PLAY, KxTranslatedKey::NONE};
    case 0x1008FF3E:   // rewind
        return {0x1008FF16, KxTranslatedKey::NONE};
    case 0x1008FF97:   // forward
        return {0x1008FF17, KxTranslatedKey::NONE};
    case 0x1008FF11:   // quieter, mute, louder, play, stop, previous, next, media
    case 0x1008FF12:
    case 0x1008FF13:
    case AUDIO_PLAY:
    case AUDIO_STOP:
    case 0x1008FF16:
    case 0x1008FF17:
    case 0x1008FF32:
        return {nKeysym, KxTranslatedKey::NONE};
    default:
        return {KxTranslatedKey::NONE, nTyped};
    }
}
