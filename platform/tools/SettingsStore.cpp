/*
 * Keeps the settings in an SQLite file, with one table for keys and one for values. There are two
 * connections: one for changes, and one for reading with a lock of its own. A thread inside a
 * transaction reads through the first and so sees its uncommitted changes. Transactions nest by a
 * count, and only the outermost begins and ends one in the database. Failed reads raise a counter
 * per thread, which ReadAtOnce and Commit compare with its earlier value.
 */
#include "platform/tools/SettingsStore.h"

#include "platform/tools/Folders.h"

#include <chrono>
#include <initializer_list>
#include <sqlite3.h>
#include <string_view>
#include <thread>

namespace
{

constexpr int BUSY_LIMIT_MS = 3000;   // a dialog that saves stands still meanwhile

// NOCASE ignores case for ASCII letters only. The data column has no declared type, so SQLite
// keeps integers, texts and blobs as they were bound, and GetValue can tell them apart.
constexpr const char* SCHEMA = "CREATE TABLE IF NOT EXISTS key(path TEXT PRIMARY KEY COLLATE NOCASE, "
                               "parent TEXT NOT NULL COLLATE NOCASE);"
                               "CREATE INDEX IF NOT EXISTS key_parent ON key(parent);"
                               "CREATE TABLE IF NOT EXISTS value(key TEXT NOT NULL COLLATE NOCASE, "
                               "name TEXT NOT NULL COLLATE NOCASE, data, PRIMARY KEY(key, name));";

// What could not be read looks like the end of what there is. Who relies on the end compares this number.
thread_local int t_nReadErrors = 0;

// A prepared statement with its texts bound from the first parameter on.
class Statement
{
public:
    // With {key, name} the texts take parameters 1 and 2, and a later Bind takes 3.
    // SQLITE_TRANSIENT makes SQLite copy them, so they need not outlive the call. If preparing
    // fails, the statement stays null, and NextRow and Run return false.
    Statement(sqlite3* pDatabase, const char* pSql, std::initializer_list<std::string_view> texts)
    {
        sqlite3_prepare_v2(pDatabase, pSql, -1, &m_pStatement, nullptr);
        for (const std::string_view text : texts)
            sqlite3_bind_text(m_pStatement, ++m_nBound, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
    }
    ~Statement() { sqlite3_finalize(m_pStatement); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    void Bind(const SettingsValue& value)
    {
        ++m_nBound;
        if (const int* pNumber = std::get_if<int>(&value))
            sqlite3_bind_int(m_pStatement, m_nBound, *pNumber);
        else if (const std::string* pText = std::get_if<std::string>(&value))
            sqlite3_bind_text64(m_pStatement, m_nBound, pText->data(), pText->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        else
            BindBytes(std::get<std::vector<uint8_t>>(value));
    }

    bool NextRow()
    {
        // A statement that could not be prepared counts as a read error too.
        const int nResult = m_pStatement ? sqlite3_step(m_pStatement) : SQLITE_ERROR;
        t_nReadErrors += nResult != SQLITE_ROW && nResult != SQLITE_DONE;
        return nResult == SQLITE_ROW;
    }
    // For changes: a failure shows in the result and leaves the read error counter alone.
    bool Run() { return m_pStatement && sqlite3_step(m_pStatement) == SQLITE_DONE; }

    std::string GetText(int nColumn)
    {
        const auto* pText = reinterpret_cast<const char*>(sqlite3_column_text(m_pStatement, nColumn));
        // The length comes from SQLite, so a text with a zero byte inside stays whole. It is asked
        // for after the text, since fetching the text may convert the value.
        return pText ? std::string(pText, size_t(sqlite3_column_bytes(m_pStatement, nColumn))) : std::string();
    }

    SettingsValue GetValue(int nColumn)
    {
        const int nType = sqlite3_column_type(m_pStatement, nColumn);
        if (nType == SQLITE_INTEGER)
            return sqlite3_column_int(m_pStatement, nColumn);
        if (nType == SQLITE_TEXT)
            return GetText(nColumn);
        // SQLite returns null for an empty blob; with a size of 0 that is an empty range.
        const auto* pBytes = static_cast<const uint8_t*>(sqlite3_column_blob(m_pStatement, nColumn));
        return std::vector<uint8_t>(pBytes, pBytes + sqlite3_column_bytes(m_pStatement, nColumn));
    }

private:
    void BindBytes(const std::vector<uint8_t>& bytes)
    {
        // A null pointer would bind NULL, not an empty value.
        const void* pData = bytes.empty() ? static_cast<const void*>("") : bytes.data();
        sqlite3_bind_blob64(m_pStatement, m_nBound, pData, bytes.size(), SQLITE_TRANSIENT);
    }

    sqlite3_stmt* m_pStatement = nullptr;
    int m_nBound = 0;
};

bool Execute(sqlite3* pDatabase, const char* pSql)
{
    return sqlite3_exec(pDatabase, pSql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

// Two processes that make the file together get "busy" at once, without the wait that other statements have.
void SwitchToWriteAheadLog(sqlite3* pDatabase)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(BUSY_LIMIT_MS);
    // Tries again about every 5 ms while the file is busy, up to the limit. Giving up is not
    // reported: Open goes on with the journal mode the file has.
    while (!Execute(pDatabase, "PRAGMA journal_mode=WAL"))
    {
        if (sqlite3_errcode(pDatabase) != SQLITE_BUSY || std::chrono::steady_clock::now() > end)
            return;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

std::filesystem::path GetFile()
{
    return GetUserSettingsFolder() / "Settings.db";
}

bool HasFile()
{
    std::error_code ignored;
    return std::filesystem::exists(GetFile(), ignored);
}

bool CanRead(sqlite3* pDatabase)
{
    // SQLite does not read the file when it opens it, so only a query shows whether the connection
    // is of use.
    return Execute(pDatabase, "SELECT 1 FROM sqlite_master LIMIT 1");
}

// Null when the file does not exist or cannot be read. The log of recent changes needs room for an index beside it:
// where nothing can be written the file is read without it, and bLasting is false, since such a connection sees no
// changes.
sqlite3* OpenToRead(bool& bLasting)
{
    const std::filesystem::path file = GetFile();
    sqlite3* pDatabase = nullptr;
    bLasting = true;
    // Without SQLITE_OPEN_CREATE, so that reading never makes the file.
    sqlite3_open_v2(file.c_str(), &pDatabase, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_busy_timeout(pDatabase, BUSY_LIMIT_MS);
    if (CanRead(pDatabase))
        return pDatabase;
    sqlite3_close(pDatabase);
    if (!HasFile())
        return nullptr;
    bLasting = false;
    std::string uri = "file:";
    // In a URI these characters start an escape, the parameters or a fragment: a folder "a#b" must
    // be written as "a%23b".
    for (const char ch : file.string())
        uri += ch == '%' ? "%25" : ch == '?' ? "%3f" : ch == '#' ? "%23" : std::string(1, ch);
    uri += "?immutable=1";
    sqlite3_open_v2(uri.c_str(), &pDatabase, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, nullptr);
    if (CanRead(pDatabase))
        return pDatabase;
    sqlite3_close(pDatabase);
    return nullptr;
}

std::string GetParentPath(const std::string& path)
{
    // "A\B\C" gives "A\B"; a key at the top gives the empty path, which is the root.
    const size_t nSeparator = path.rfind('\\');
    return nSeparator == std::string::npos ? std::string() : path.substr(0, nSeparator);
}

}   // namespace

std::string JoinKeyPath(const std::string& path, const std::string& name)
{
    if (path.empty() || name.empty())
        return path + name;
    return path + "\\" + name;
}

SettingsStore& GetSettingsStore()
{
    // Never destroyed: keys may outlive the static data of the library that opened them.
    static auto& store = *new SettingsStore;
    return store;
}

// The connection to read from, for as long as this lives; null without settings. Who writes sees what it wrote.
class SettingsStore::CReader
{
public:
    explicit CReader(SettingsStore& store)
    {
        if (store.m_writer == std::this_thread::get_id())
        {
            m_pDatabase = store.m_pDatabase;
            return;
        }
        // The lock is recursive because ReadAtOnce holds a reader while the calls in its callback
        // make their own on the same thread.
        m_lock = std::unique_lock(store.m_readLock);
        m_pDatabase = store.m_pReader ? store.m_pReader : OpenToRead(m_bLasting);
        // A file that exists but cannot be read is an error; no file only means that there are no
        // settings.
        t_nReadErrors += !m_pDatabase && HasFile();
        // A connection that sees no changes is not kept, so the next reader opens the file anew.
        if (m_bLasting)
            store.m_pReader = m_pDatabase;
    }
    ~CReader()
    {
        if (!m_bLasting)
            sqlite3_close(m_pDatabase);
    }
    CReader(const CReader&) = delete;
    CReader& operator=(const CReader&) = delete;

    operator sqlite3*() const { return m_pDatabase; }

private:
    std::unique_lock<std::recursive_mutex> m_lock;
    sqlite3* m_pDatabase = nullptr;
    bool m_bLasting = true;
};

SettingsStore::CTransaction::CTransaction(SettingsStore& store)
    : m_store(store), m_lock(store.m_lock), m_nReadErrors(t_nReadErrors)
{
    sqlite3* pDatabase = store.Open(true);
    // An inner transaction joins the one already open. IMMEDIATE takes the database's write lock
    // at the start, so that no later statement has to wait for it with half of the changes made.
    m_bOpen = pDatabase && (store.m_nTransactions > 0 || Execute(pDatabase, "BEGIN IMMEDIATE"));
    if (!m_bOpen)
        return;
    ++store.m_nTransactions;
    store.m_writer = std::this_thread::get_id();
}

SettingsStore::CTransaction::~CTransaction()
{
    if (!m_bOpen)
        return;
    // An inner transaction that ends without a commit undoes nothing by itself. Whoever holds the
    // outer one must give up as well when an inner call fails, or the partial changes are
    // committed.
    if (--m_store.m_nTransactions > 0)
        return;
    Execute(m_store.m_pDatabase, "ROLLBACK");
    m_store.m_writer = std::thread::id();
}

bool SettingsStore::CTransaction::Commit()
{
    // What was written may rest on a read that failed, so the commit is refused and the destructor
    // takes its course.
    if (!m_bOpen || t_nReadErrors != m_nReadErrors)
        return false;
    // If COMMIT fails, the count and m_bOpen stay as they are, so the destructor still rolls back.
    if (m_store.m_nTransactions == 1 && !Execute(m_store.m_pDatabase, "COMMIT"))
        return false;
    if (--m_store.m_nTransactions == 0)
        m_store.m_writer = std::thread::id();
    m_bOpen = false;
    return true;
}

// The caller holds m_lock. With bCreate false a missing file stays missing, so deleting from empty
// settings creates nothing.
sqlite3* SettingsStore::Open(bool bCreate)
{
    if (m_pDatabase)
        return m_pDatabase;
    const std::filesystem::path file = GetFile();
    std::error_code ignored;
    if (!bCreate && !HasFile())
        return nullptr;
    std::filesystem::create_directories(file.parent_path(), ignored);
    sqlite3* pDatabase = nullptr;
    sqlite3_open_v2(file.c_str(), &pDatabase, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    sqlite3_busy_timeout(pDatabase, BUSY_LIMIT_MS);
    SwitchToWriteAheadLog(pDatabase);
    // With the write-ahead log a killed process loses nothing this way; only a power cut may cost the last changes.
    if (!Execute(pDatabase, "PRAGMA synchronous=NORMAL") || !Execute(pDatabase, SCHEMA))
    {
        sqlite3_close(pDatabase);
        return nullptr;
    }
    // Kept only once the tables are there; after a failure the next call starts over.
    return m_pDatabase = pDatabase;
}

bool SettingsStore::ReadAtOnce(const std::function<void()>& read)
{
    const int nErrors = t_nReadErrors;
    const CReader database(*this);
    // A plain BEGIN takes its snapshot at the first read, so commits by others do not show between
    // the reads. It fails when this connection already has a transaction; the callback then runs
    // inside that one, which is not committed here.
    const bool bBegun = database && Execute(database, "BEGIN");
    // Runs even without a database, where lists come out empty. With no file at all the result is
    // still true.
    read();
    if (bBegun)
        Execute(database, "COMMIT");
    return t_nReadErrors == nErrors;
}

void SettingsStore::Close()
{
    // Both locks are taken together, so neither connection is in use while it is closed. The null
    // pointers below make later calls open the file again.
    std::scoped_lock lock(m_lock, m_readLock);
    sqlite3_close(m_pDatabase);
    sqlite3_close(m_pReader);
    m_pDatabase = m_pReader = nullptr;
}

std::optional<SettingsValue> SettingsStore::Get(const std::string& key, const std::string& name)
{
    // Declared before the statement and so destroyed after it: the statement must be finalized
    // before its connection may be closed.
    const CReader database(*this);
    if (!database)
        return {};
    Statement select(database, "SELECT data FROM value WHERE key=? AND name=?", {key, name});
    if (!select.NextRow())
        return {};
    return select.GetValue(0);
}

bool SettingsStore::Set(const std::string& key, const std::string& name, const SettingsValue& value)
{
    CTransaction transaction(*this);
    if (!transaction || !CreateKey(key))
        return false;
    // An existing value keeps its place in the list of names.
    Statement insert(m_pDatabase,
                     "INSERT INTO value(key, name, data) VALUES(?, ?, ?) "
                     "ON CONFLICT(key, name) DO UPDATE SET data=excluded.data",
                     {key, name});
    // Takes parameter 3, after the key and the name.
    insert.Bind(value);
    return insert.Run() && transaction.Commit();
}

// The caller holds m_lock and has opened m_pDatabase. For SQL with a single parameter, binding the
// second text fails without effect on the first.
bool SettingsStore::Change(const char* pSql, const std::string& first, const std::string& second)
{
    return Statement(m_pDatabase, pSql, {first, second}).Run();
}

bool SettingsStore::DeleteValue(const std::string& key, const std::string& name)
{
    std::lock_guard lock(m_lock);
    // Deleting a value that is not there succeeds in SQL, so the number of changed rows tells
    // whether it existed.
    return Open(false) && Change("DELETE FROM value WHERE key=? AND name=?", key, name) &&
           sqlite3_changes(m_pDatabase) > 0;
}

bool SettingsStore::DeleteValues(const std::string& key)
{
    std::lock_guard lock(m_lock);
    // Without a connection this succeeds only if there is no file, since then there is nothing to
    // delete.
    return Open(false) ? Change("DELETE FROM value WHERE key=?", key) : !HasFile();
}

bool SettingsStore::KeyExists(const std::string& key)
{
    // The root has no row but counts as existing, which also ends the recursion in CreateKey.
    if (key.empty())
        return true;
    const CReader database(*this);
    return database && Statement(database, "SELECT 1 FROM key WHERE path=?", {key}).NextRow();
}

bool SettingsStore::CreateKey(const std::string& key)
{
    if (KeyExists(key))
        return true;
    CTransaction transaction(*this);
    const std::string parent = GetParentPath(key);
    // Parents come first: "A\B" calls for "A", which calls for the root, and then the rows for "A"
    // and "A\B" are added. OR IGNORE covers a key that another process added after the check
    // above.
    return transaction && CreateKey(parent) &&
           Change("INSERT OR IGNORE INTO key(path, parent) VALUES(?, ?)", key, parent) && transaction.Commit();
}

bool SettingsStore::DeleteKey(const std::string& key)
{
    // Asked before the transaction, which would create the file for a key that does not exist.
    if (!KeyExists(key))
        return false;
    CTransaction transaction(*this);
    if (!transaction)
        return false;
    if (key.empty())
        return Change("DELETE FROM value", {}) && Change("DELETE FROM key", {}) && transaction.Commit();
    // The backslash spares neighbors: deleting "A" takes "A\B" but not "AB". Comparing with substr
    // takes % and _ in names literally, unlike LIKE, and needs its own COLLATE because the result
    // of a function does not inherit the column's.
    const std::string below = key + "\\";
    return Change("DELETE FROM value WHERE key=?1 OR substr(key, 1, length(?2))=?2 COLLATE NOCASE", key, below) &&
           Change("DELETE FROM key WHERE path=?1 OR substr(path, 1, length(?2))=?2 COLLATE NOCASE", key, below) &&
           transaction.Commit();
}

std::vector<std::string> SettingsStore::GetTexts(const char* pSql, const std::string& key)
{
    const CReader database(*this);
    std::vector<std::string> texts;
    if (!database)
        return texts;
    Statement select(database, pSql, {key});
    while (select.NextRow())
        texts.push_back(select.GetText(0));
    return texts;
}

std::vector<std::string> SettingsStore::GetSubKeys(const std::string& key)
{
    std::vector<std::string> names = GetTexts("SELECT path FROM key WHERE parent=? ORDER BY rowid", key);
    // "A\B" becomes "B". Without a backslash rfind gives npos, and npos + 1 wraps to 0, so nothing
    // is erased.
    for (std::string& name : names)
        name.erase(0, name.rfind('\\') + 1);
    return names;
}

std::vector<std::string> SettingsStore::GetValueNames(const std::string& key)
{
    // Rows come in the order in which they were added, and Set keeps the row of a value it
    // overwrites.
    return GetTexts("SELECT name FROM value WHERE key=? ORDER BY rowid", key);
}
