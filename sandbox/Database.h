#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

namespace Sandbox
{

/// What the sandbox remembers: one SQLite file that all games of this user and the sandbox command share, each player's own data
/// being elsewhere. Any thread may use it. What the file refuses throws std::runtime_error.
///     Database::Run("INSERT INTO gifts VALUES (?, ?)", {user, 500});
///     for (const Row& row : Database::Run("SELECT item, count FROM gifts WHERE user = ?", {user})) …
class Database
{
public:
    /// A value for a '?'.
    struct Value
    {
        Value(std::string text) : text(std::move(text)) {}
        Value(std::string_view text) : text(text) {}
        Value(const char* text) : text(text) {}
        template <std::integral T> Value(T number) : number(int64_t(number)) {}

        std::string text;
        std::optional<int64_t> number;
    };
    using Row = std::vector<std::string>; // NULL is the empty text

    static std::vector<Row> Run(std::string_view statement, std::initializer_list<Value> values = {});

    /// The first column of the first row, if there is one.
    static std::optional<std::string> Find(std::string_view statement, std::initializer_list<Value> values = {});

    /// All of the work or, when it throws, none of it; nobody else writes meanwhile.
    static void Transaction(const std::function<void()>& work);

    /// Statements that make tables where they are missing. They are run whenever the file is opened.
    static void AddTables(std::string_view statements);

    /// ~/.local/share/marzipan-meadow-sandbox; MARZIPAN_SANDBOX moves it.
    static std::filesystem::path Folder();

    /// The next use opens the file again, wherever it is then.
    static void Close();
};

using Row = Database::Row;

}
