#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <variant>
#include <vector>

struct sqlite3;

// A whole number, a UTF-8 text or bytes.
using SettingsValue = std::variant<int, std::string, std::vector<uint8_t>>;

// The tree of settings: one database file, shared by all processes of the user. A key is named by its path, which joins
// names by backslashes; the empty path is the root. Case does not matter for ASCII letters. Any thread may call it.
// Reading creates nothing, neither keys nor the file; the first write opens what is missing. Nobody who reads waits for
// a writer.
class SettingsStore
{
public:
    // All changes made while it lives reach the file together, or not at all without Commit. That fails also when
    // something could not be read, since the changes may rely on it.
    class CTransaction
    {
    public:
        explicit CTransaction(SettingsStore& store);
        ~CTransaction();
        CTransaction(const CTransaction&) = delete;
        CTransaction& operator=(const CTransaction&) = delete;

        explicit operator bool() const { return m_bOpen; }
        bool Commit();

    private:
        SettingsStore& m_store;
        std::lock_guard<std::recursive_mutex> m_lock;
        int m_nReadErrors;   // before it
        bool m_bOpen;
    };

    std::optional<SettingsValue> Get(const std::string& key, const std::string& name);
    bool Set(const std::string& key, const std::string& name, const SettingsValue& value);
    bool DeleteValue(const std::string& key, const std::string& name);   // false when there was none
    bool DeleteValues(const std::string& key);

    bool KeyExists(const std::string& key);
    bool CreateKey(const std::string& key);   // with its parents
    bool DeleteKey(const std::string& key);   // with everything below it; the root itself stays, empty

    std::vector<std::string> GetSubKeys(const std::string& key);
    std::vector<std::string> GetValueNames(const std::string& key);

    // All that read asks is answered from one state, whatever others write meanwhile. False when a part of the answers
    // is missing because it could not be read.
    bool ReadAtOnce(const std::function<void()>& read);
    // The next call opens the file again, wherever it is then.
    void Close();

private:
    class CReader;

    sqlite3* Open(bool bCreate);
    std::vector<std::string> GetTexts(const char* pSql, const std::string& key);
    bool Change(const char* pSql, const std::string& first, const std::string& second = {});

    std::recursive_mutex m_lock;             // of those who write; taken before m_readLock
    sqlite3* m_pDatabase = nullptr;          // m_lock
    int m_nTransactions = 0;                 // m_lock
    std::atomic<std::thread::id> m_writer;   // who has a transaction open

    std::recursive_mutex m_readLock;
    sqlite3* m_pReader = nullptr;   // m_readLock
};

SettingsStore& GetSettingsStore();

// "A\B" and "C" give "A\B\C"; an empty part adds nothing.
std::string JoinKeyPath(const std::string& path, const std::string& name);
