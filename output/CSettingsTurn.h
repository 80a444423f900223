#pragma once

// The turn to show the settings: there is one dialog at a time in the process. Whoever shows it holds this meanwhile.
class CSettingsTurn
{
public:
    CSettingsTurn();
    CSettingsTurn(const CSettingsTurn&) = delete;
    CSettingsTurn& operator=(const CSettingsTurn&) = delete;
    ~CSettingsTurn();

    bool IsMine() const { return m_bMine; }   // false while another dialog is open

    static void Allow();   // from now on, until End
    // Lets nobody show any more. Closes a dialog that is open on another thread, and waits until its command has
    // returned, or a while: what it needs is about to go.
    static void End();

private:
    const bool m_bMine;
};
