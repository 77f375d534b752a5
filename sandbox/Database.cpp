/*
 * Runs SQL on one SQLite connection that the whole program shares. Run locks the connection, opens
 * the file if it is closed, then prepares, binds and steps the statement; Find and Transaction
 * build on it. Table definitions are collected as text by AddTables and executed at each opening,
 * so they must bear being run on a file that already has the tables.
 */
#include "sandbox/Database.h"

#include <sqlite3.h>

namespace Sandbox
{

namespace
{

struct Connection
{
    // Recursive because the same thread locks it again: Transaction holds it while its work calls
    // Run, and a failing Open calls Close under the lock of Run.
    std::recursive_mutex mutex;
    sqlite3* handle = nullptr;
    std::string tables;

    void Check(bool holds) const
    {
        if (!holds) throw std::runtime_error(fmt::format("{}: {}", Database::Folder().string(), sqlite3_errmsg(handle)));
    }
    void Execute(const char* statements) const { Check(sqlite3_exec(handle, statements, nullptr, nullptr, nullptr) == SQLITE_OK); }

    void Open()
    {
        if (handle) return;
        try
        {
            const bool isNew = std::filesystem::create_directories(Database::Folder());
            if (isNew || !std::getenv("MARZIPAN_SANDBOX")) // it is nobody else's folder, and has the players' passwords
                std::filesystem::permissions(Database::Folder(), std::filesystem::perms::owner_all);
            Check(sqlite3_open((Database::Folder() / "sandbox.db").c_str(), &handle) == SQLITE_OK);
            // Waits up to five seconds for another process to release its lock before a statement
            // fails as busy.
            sqlite3_busy_timeout(handle, 5000);
            sqlite3_exec(handle, "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr); // fails while another game is doing it
            Execute("PRAGMA synchronous = NORMAL"); // a power cut may cost the last moments, but not the file
            Execute(tables.c_str());
        }
        catch (...)
        {
            // SQLite can leave a handle even when opening fails, and a later step may fail with
            // the file open. Without closing, the next Open would see a handle, return at once and
            // leave the tables unmade.
            Database::Close();
            throw;
        }
    }
};

Connection& TheConnection()
{
    [[clang::no_destroy]] static Connection connection;
    return connection;
}

}

std::vector<Row> Database::Run(std::string_view statement, std::initializer_list<Value> values)
{
    Connection& connection = TheConnection();
    const std::lock_guard lock(connection.mutex);
    connection.Open();

    sqlite3_stmt* query = nullptr;
    connection.Check(sqlite3_prepare_v2(connection.handle, statement.data(), int(statement.size()), &query, nullptr) == SQLITE_OK);
    // Declared after the lock, so the statement is finalized before the mutex is released, also
    // when a check below throws.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> finalizes(query, sqlite3_finalize);
    for (int place = 1; const Value& value : values)
    {
        // Places count from 1. SQLITE_STATIC makes SQLite read the caller's text without a copy;
        // that text lives in the list of values, which outlasts this call.
        const int code = value.number ? sqlite3_bind_int64(query, place++, *value.number)
                                      : sqlite3_bind_text(query, place++, value.text.data(), int(value.text.size()), SQLITE_STATIC);
        connection.Check(code == SQLITE_OK);
    }

    std::vector<Row> rows;
    for (int code; (code = sqlite3_step(query)) != SQLITE_DONE;)
    {
        connection.Check(code == SQLITE_ROW);
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(query); ++column)
        {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(query, column));
            // The length is passed along so that a text with zero bytes inside is not cut at the
            // first one.
            row.emplace_back(text ? text : "", size_t(sqlite3_column_bytes(query, column)));
        }
    }
    return rows;
}

std::optional<std::string> Database::Find(std::string_view statement, std::initializer_list<Value> values)
{
    const std::vector<Row> rows = Run(statement, values);
    // A NULL in a row that was found comes back as the empty text; nothing comes back only when
    // there is no row.
    return rows.empty() ? std::nullopt : std::optional(rows[0].at(0));
}

void Database::Transaction(const std::function<void()>& work)
{
    const std::lock_guard lock(TheConnection().mutex);
    // IMMEDIATE takes the write lock now, so what the work reads cannot be changed by another
    // process before it writes. SQLite refuses a BEGIN inside a transaction, so the work must not
    // call Transaction itself.
    Run("BEGIN IMMEDIATE");
    try
    {
        work();
        Run("COMMIT");
    }
    catch (...)
    {
        // Called directly and its result ignored, so that a failing rollback does not replace the
        // exception that is passed on.
        sqlite3_exec(TheConnection().handle, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

// What is added while the file is open waits for the next opening.
void Database::AddTables(std::string_view statements) { TheConnection().tables += fmt::format("{};\n", statements); }

std::filesystem::path Database::Folder()
{
    const auto variable = [](const char* name) { return std::filesystem::path(std::getenv(name) ? std::getenv(name) : ""); };
    // This folder is taken as it is, while the shared places below get a subfolder:
    // XDG_DATA_HOME=/data gives /data/marzipan-meadow-sandbox. The variables are read at each
    // call, but an open connection stays with its old file until Close.
    if (const auto given = variable("MARZIPAN_SANDBOX"); !given.empty()) return given;
    const auto shared = variable("XDG_DATA_HOME"), home = variable("HOME");
    return (!shared.empty() ? shared
            : !home.empty() ? home / ".local/share"
                            : std::filesystem::temp_directory_path()) /
           "marzipan-meadow-sandbox";
}

void Database::Close()
{
    const std::lock_guard lock(TheConnection().mutex);
    sqlite3_close(std::exchange(TheConnection().handle, nullptr));
}

}
