#include "engine/store/Store.h"

#include "engine/core/Clock.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/store/Folders.h"

#include <sqlite3.h>

namespace Engine
{

namespace
{

struct StoreError : std::runtime_error
{
    StoreError(sqlite3* database, int code) : runtime_error(database ? sqlite3_errmsg(database) : sqlite3_errstr(code)), code(code & 0xFF)
    {}
    bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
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
        sqlite3_reset(statement);
        if (code != SQLITE_DONE) throw StoreError(database, code);
        return false;
    }
    operator sqlite3_stmt*() const { return statement; }

private:
    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
};

Task<> SaveEverySecond(Store* store)
{
    while (true)
    {
        co_await Frame.DelayRealTime(1);
        store->Save();
    }
}

}

Store& Store::Main()
{
    static Store store(Folders::Data() / "store.db");
    static const bool saves = (SaveEverySecond(&store).Start(), true);
    (void)saves;
    return store;
}

Store::Store(std::filesystem::path file) : file(std::move(file))
{
    try
    {
        Open();
        Load();
    }
    catch (const StoreError& error)
    {
        Log::Warning(fmt::format("{}: {}", this->file.string(), error.what()));
        if (!error.IsDamage())
        {
            hasComplained = true;
            return;
        }
        SetAside();
        try
        {
            Open();
        }
        catch (const StoreError& again)
        {
            Log::Warning(fmt::format("{}: {}", this->file.string(), again.what()));
        }
    }
}

Store::~Store()
{
    Save();
    sqlite3_close(database);
}

void Store::Open()
{
    if (const int code = sqlite3_open(file.c_str(), &database)) throw StoreError(database, code);
    sqlite3_busy_timeout(database, 2000);
    Execute("PRAGMA journal_mode=WAL");
    Execute("PRAGMA synchronous=NORMAL");
    Execute("CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
}

void Store::Load()
{
    Statement select(database, "SELECT key, value FROM entries");
    while (select.Step())
    {
        const std::string key(reinterpret_cast<const char*>(sqlite3_column_text(select, 0)), size_t(sqlite3_column_bytes(select, 0)));
        switch (sqlite3_column_type(select, 1))
        {
        case SQLITE_INTEGER: values[key] = sqlite3_column_int(select, 1); break;
        case SQLITE_FLOAT: values[key] = float(sqlite3_column_double(select, 1)); break;
        default:
            if (const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(select, 1)))
                values[key] = std::string(text, size_t(sqlite3_column_bytes(select, 1)));
        }
    }
}

void Store::SetAside()
{
    sqlite3_close(std::exchange(database, nullptr));
    const std::string aside = file.string() + DateTime::UtcNow().ToString("'.damaged-'yyyyMMdd-HHmmss");
    for (const char* part : {"", "-wal", "-shm"})
    {
        std::error_code ignored;
        std::filesystem::rename(file.string() + part, aside + part, ignored);
    }
    Log::Warning(fmt::format("the damaged store was kept as {}", aside));
    changed = values; // what could still be read goes on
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
    if (found != values.end() && found->second == value) return;
    changed.insert_or_assign(std::string(key), value);
    values.insert_or_assign(std::string(key), std::move(value));
}

void Store::DeleteKey(std::string_view key)
{
    const auto found = values.find(key);
    if (found == values.end()) return;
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
    if (changed.empty()) return true;
    try
    {
        if (!database) Open();
        Execute("BEGIN IMMEDIATE");
        Statement put(database, "INSERT OR REPLACE INTO entries VALUES (?, ?)"), drop(database, "DELETE FROM entries WHERE key = ?");
        for (const auto& [key, value] : changed)
        {
            Statement& statement = std::holds_alternative<std::monostate>(value) ? drop : put;
            sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
            if (const int* whole = std::get_if<int>(&value)) sqlite3_bind_int(statement, 2, *whole);
            else if (const float* real = std::get_if<float>(&value)) sqlite3_bind_double(statement, 2, *real);
            else if (const std::string* text = std::get_if<std::string>(&value))
                sqlite3_bind_text(statement, 2, text->data(), int(text->size()), SQLITE_STATIC);
            statement.Step();
        }
        Execute("COMMIT");
        changed.clear();
        hasComplained = false;
        return true;
    }
    catch (const StoreError& error)
    {
        if (database && !sqlite3_get_autocommit(database)) sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
        if (!std::exchange(hasComplained, true))
            Log::Warning(fmt::format("{}: {}; what changed is kept and tried again", file.string(), error.what()));
        return false;
    }
}

}
