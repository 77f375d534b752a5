/*
 * Keeps keys and values in memory and carries what changed into an SQLite file. TryToRead locks,
 * opens and loads; after that, setting and deleting touch just two maps: values, as things are
 * now, and changed, what the file still lacks. Save writes changed in one transaction and answers
 * those who wait. An open database marks a store that was read, and without it Save writes
 * nothing. SQLite's failures travel as StoreError and end in trouble, which SaveMain consults at
 * the end of a frame.
 */
#include "engine/store/Store.h"

#include "engine/core/Clock.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/store/Folders.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

namespace Engine
{

namespace
{

struct StoreError : std::runtime_error
{
    // SQLite's extended codes keep the basic one in their low byte: 517, a form of busy, becomes
    // 5, which is SQLITE_BUSY, so the comparisons below hold.
    StoreError(int code, const std::string& reason) : runtime_error(reason), code(code & 0xFF) {}
    StoreError(sqlite3* database, int code) : StoreError(code, database ? sqlite3_errmsg(database) : sqlite3_errstr(code)) {}
    bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
    StoreTrouble Trouble() const
    {
        if (code == SQLITE_BUSY || code == SQLITE_LOCKED) return StoreTrouble::InUse;
        return code == SQLITE_READONLY || code == SQLITE_FULL ? StoreTrouble::Unwritable : StoreTrouble::Unreadable;
    }
    int code;
};

class Statement
{
public:
    Statement(sqlite3* database, const char* text) : database(database)
    {
        if (const int code = sqlite3_prepare_v2(database, text, -1, &statement, nullptr)) throw StoreError(database, code);
    }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(statement); }

    bool Step()
    {
        const int code = sqlite3_step(statement);
        if (code == SQLITE_ROW) return true;
        // Makes the statement ready for new bindings, as Write runs its two statements once for
        // each changed key.
        sqlite3_reset(statement);
        if (code != SQLITE_DONE) throw StoreError(database, code);
        return false;
    }
    operator sqlite3_stmt*() const { return statement; }

private:
    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
};

Store* playersStore = nullptr; // once somebody has asked for it

const AtStart savesEachFrame(StartStage::Earliest, [] { Program::At(FrameStage::End, Store::SaveMain); });

}

Store& Store::Main()
{
    static Store store(Folders::Data() / "store.db");
    // SaveMain goes by this pointer, so that the end of a frame does not itself create the store.
    playersStore = &store;
    return store;
}

void Store::SaveMain()
{
    constexpr int framesBetweenTries = 60;
    Store* const store = playersStore;
    if (!store) return;
    // While there is trouble, a try is made every 60th frame, but at once when somebody waits,
    // since Save is what answers him.
    if (store->trouble == StoreTrouble::None || store->waiting->saved.IsWaited() || Frame.Count % framesBetweenTries == 0) store->Save();
}

Store::Store(std::filesystem::path file) : file(std::move(file)) { TryToRead(); }

Store::~Store()
{
    if (playersStore == this) playersStore = nullptr;
    Save();
    Close();
}

bool Store::TryToRead()
{
    if (WasRead()) return true;
    try
    {
        Lock();
        Values read;
        bool isDamaged = false;
        try
        {
            Open();
            Load(read);
        }
        catch (const StoreError& error)
        {
            if (!error.IsDamage()) throw;
            Log::Warning(fmt::format("{}: {}", file.string(), error.what()));
            // Load's statement was finalized when the error left it, so the database can be closed
            // now. What was loaded before the damage is still in read.
            SetAside();
            Open();
            isDamaged = true;
        }
        // What was rescued is not in the new file yet, so all of it counts as changed. The copy
        // has to be made before read is moved away.
        changed = isDamaged ? read : Values();
        values = std::move(read);
        trouble = StoreTrouble::None;
    }
    catch (const StoreError& error)
    {
        // Makes WasRead false and gives back the lock, so that a later TryToRead starts afresh.
        Close();
        SetTrouble(error.Trouble(), error.what());
    }
    return WasRead();
}

/// The system lets go of it however the program ends.
void Store::Lock()
{
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    lockFile = open((file.string() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (lockFile < 0) throw StoreError(SQLITE_READONLY, std::generic_category().message(errno));
    // LOCK_NB makes this fail at once instead of waiting until the other program ends.
    if (flock(lockFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) throw StoreError(SQLITE_BUSY, "another program has it open");
}

void Store::Open()
{
    if (const int code = sqlite3_open(file.c_str(), &database)) throw StoreError(database, code);
    // SQLite falls back to read-only when it may not write the file, and reports no error; so the
    // message is made from the code and not asked of the database.
    if (sqlite3_db_readonly(database, "main") == 1) throw StoreError(nullptr, SQLITE_READONLY);
    // sqlite3_open does not yet look into the file, so one that is no database shows itself here
    // at the earliest.
    Execute("PRAGMA journal_mode=WAL");
    // In WAL mode, commits are then not synced one by one: they outlive the program, but a loss of
    // power may take the last. Save adds a checkpoint for those who need more.
    Execute("PRAGMA synchronous=NORMAL");
    // The value column has no type, so a number comes back as the kind that was put in: 2.0 stays
    // a float and does not turn into an int.
    Execute("CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
}

void Store::Close()
{
    sqlite3_close(std::exchange(database, nullptr));
    if (lockFile >= 0) close(std::exchange(lockFile, -1));
}

void Store::Load(Values& read)
{
    Statement select(database, "SELECT key, value FROM entries");
    while (select.Step())
    {
        const std::string key(reinterpret_cast<const char*>(sqlite3_column_text(select, 0)), size_t(sqlite3_column_bytes(select, 0)));
        switch (sqlite3_column_type(select, 1))
        {
        case SQLITE_INTEGER: read[key] = sqlite3_column_int(select, 1); break;
        case SQLITE_FLOAT: read[key] = float(sqlite3_column_double(select, 1)); break;
        // Text lands here. NULL gives no pointer, and its key is left out.
        default:
            if (const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(select, 1)))
                read[key] = std::string(text, size_t(sqlite3_column_bytes(select, 1)));
        }
    }
}

void Store::SetAside()
{
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr); // it is kept as it was found
    sqlite3_close(std::exchange(database, nullptr));
    const std::string aside = file.string() + DateTime::UtcNow().ToString("'.damaged-'yyyyMMdd-HHmmss");
    // The log and its index move along under matching names, so that they stay with the damaged
    // file and the new one does not meet a foreign log. A part that does not exist is passed over.
    for (const char* part : {"-wal", "-shm", ""})
    {
        std::error_code error;
        std::filesystem::rename(file.string() + part, aside + part, error);
        if (error && error != std::errc::no_such_file_or_directory) throw StoreError(SQLITE_CANTOPEN, error.message());
    }
    Log::Warning(fmt::format("the damaged store was kept as {}", aside));
    wasDamaged = true;
}

void Store::SetTrouble(StoreTrouble which, std::string_view reason)
{
    // Warns when the kind of trouble changes, not at each failed try.
    if (std::exchange(trouble, which) != which) Log::Warning(fmt::format("{}: {}", file.string(), reason));
}

void Store::Execute(const char* statement)
{
    if (const int code = sqlite3_exec(database, statement, nullptr, nullptr, nullptr)) throw StoreError(database, code);
}

template <class T> const T* Store::Find(std::string_view key) const
{
    const auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

int Store::GetInt(std::string_view key, int otherwise) const
{
    const int* value = Find<int>(key);
    return value ? *value : otherwise;
}

float Store::GetFloat(std::string_view key, float otherwise) const
{
    const float* value = Find<float>(key);
    return value ? *value : otherwise;
}

std::string Store::GetString(std::string_view key, std::string_view otherwise) const
{
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(otherwise);
}

bool Store::HasKey(std::string_view key) const { return values.contains(key); }

void Store::Set(std::string_view key, Value value)
{
    const auto found = values.find(key);
    // An equal value causes no write. The kind counts too: 1 as an int and 1 as a float differ.
    if (found != values.end() && found->second == value) return;
    changed.insert_or_assign(std::string(key), value);
    values.insert_or_assign(std::string(key), std::move(value));
}

void Store::DeleteKey(std::string_view key)
{
    const auto found = values.find(key);
    if (found == values.end()) return;
    // The empty value tells Write to delete the row. The key is copied before erase destroys it.
    changed.insert_or_assign(found->first, Value());
    values.erase(found);
}

void Store::DeleteAll()
{
    for (const auto& [key, value] : values) changed.insert_or_assign(key, Value());
    values.clear();
}

bool Store::Save()
{
    if (WasRead())
    {
        try
        {
            if (!changed.empty()) Write();
            // The checkpoint syncs the log and carries it into the main file. It is slow, so it is
            // made only when somebody waits for certainty.
            if (waiting->saved.IsWaited())
                if (const int code = sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr))
                    throw StoreError(database, code);
            trouble = StoreTrouble::None;
        }
        catch (const StoreError& error)
        {
            // A failed statement can leave the transaction open, and the next BEGIN would then be
            // refused. Nothing is lost, as Write clears changed only after the commit.
            if (!sqlite3_get_autocommit(database)) sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
            SetTrouble(StoreTrouble::Unwritable, fmt::format("{}; what changed is kept and tried again", error.what()));
        }
    }
    const bool isSaved = trouble == StoreTrouble::None;
    waiting->saved.Set(isSaved);
    return isSaved;
}

void Store::Write()
{
    // Takes the write lock at the start, so a busy file is noticed before a row is touched.
    Execute("BEGIN IMMEDIATE");
    Statement put(database, "INSERT OR REPLACE INTO entries VALUES (?, ?)"), drop(database, "DELETE FROM entries WHERE key = ?");
    for (const auto& [key, value] : changed)
    {
        Statement& statement = std::holds_alternative<std::monostate>(value) ? drop : put;
        // SQLITE_STATIC makes no copy: the bytes lie in changed, which stays as it is until after
        // the commit.
        sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
        if (const int* whole = std::get_if<int>(&value)) sqlite3_bind_int(statement, 2, *whole);
        else if (const float* real = std::get_if<float>(&value)) sqlite3_bind_double(statement, 2, *real);
        else if (const std::string* text = std::get_if<std::string>(&value))
            sqlite3_bind_text(statement, 2, text->data(), int(text->size()), SQLITE_STATIC);
        statement.Step();
    }
    Execute("COMMIT");
    changed.clear();
    ++saveCount;
}

}
