// The spreadsheets that developers' tools read and write, behind one address that takes a form: {order: "setRow", sheetId, sheetName, …}.
#include "sandbox/backend/WebService.h"

#include "engine/core/Words.h"
#include "engine/store/Folders.h"
#include "foundation/config/Configuration.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"

namespace Sandbox
{

using Engine::Json, Engine::JsonArray, Engine::JsonObject, Engine::ParseJson, Engine::WriteJson;

namespace
{

using Form = std::map<std::string, std::string>;

/// A part of a sheet. Rows and columns count from 1.
struct Range
{
    std::string id, name;
    // The defaults make a range of the single cell at the top left.
    int row = 1, column = 1, width = 1, height = 1;
};

// Here row and column are steps from the start of the range, counted from 0: in a range that
// starts at row 3, row 1 is row 4 of the sheet. A string is stored as it is, null as an empty
// text, and other values as their JSON.
void Write(const Range& at, int row, int column, const Json& value)
{
    const std::string text = value.is_null() ? "" : value.is_string() ? std::string(value.get_string()) : WriteJson(value);
    Database::Run("INSERT OR REPLACE INTO sheet_cells VALUES (?, ?, ?, ?, ?)", {at.id, at.name, at.row + row, at.column + column, text});
}

// A cell that was never written reads the same as an empty one.
std::string Read(const Range& at, int row, int column)
{
    return Database::Find("SELECT text FROM sheet_cells WHERE id = ? AND name = ? AND row = ? AND col = ?",
                          {at.id, at.name, at.row + row, at.column + column})
        .value_or("");
}

// The grid has the full height and width asked for, with empty strings where the sheet has no
// cells.
JsonArray ReadGrid(const Range& range)
{
    JsonArray grid;
    for (int row = 0; row < range.height; ++row)
    {
        JsonArray cells;
        for (int column = 0; column < range.width; ++column) cells.emplace_back(Read(range, row, column));
        grid.emplace_back(std::move(cells));
    }
    return grid;
}

bool HasSheet(const Range& of) { return Database::Find("SELECT 1 FROM sheets WHERE id = ? AND name = ?", {of.id, of.name}).has_value(); }

// The last row or column with text in it; emptied cells do not count. The column name is put into
// the query because it cannot be a parameter, and callers pass row or col. IFNULL turns the
// missing maximum of an empty sheet into 0, so there is a value to read.
int Last(const Range& of, std::string_view what)
{
    const std::string query = fmt::format("SELECT IFNULL(MAX({}), 0) FROM sheet_cells WHERE id = ? AND name = ? AND text <> ''", what);
    return Command::Number(*Database::Find(query, {of.id, of.name}));
}

// A plain INSERT conflicts with the key of a sheet that is there already. That is why
// createSheetIfNotExist asks HasSheet first, and Fill deletes first.
void Create(const Range& range) { Database::Run("INSERT INTO sheets VALUES (?, ?)", {range.id, range.name}); }

// The cells go too, or a new sheet of the same name would show the old ones.
void Delete(const Range& range)
{
    Database::Run("DELETE FROM sheets WHERE id = ? AND name = ?", {range.id, range.name});
    Database::Run("DELETE FROM sheet_cells WHERE id = ? AND name = ?", {range.id, range.name});
}

JsonArray SheetNames(const Range& of)
{
    JsonArray names;
    for (const Row& row : Database::Run("SELECT name FROM sheets WHERE id = ? ORDER BY rowid", {of.id})) names.emplace_back(row[0]);
    return names;
}

/// What the reply has as its value.
std::string Obey(const std::string& order, Range range, const std::string& value)
{
    if (order == "hasSheet") return HasSheet(range) ? "true" : "false";
    if (order == "getSheetNames") return WriteJson(SheetNames(range));
    if (order == "createSheet" || (order == "createSheetIfNotExist" && !HasSheet(range))) return Create(range), "";
    // Reached only if the sheet exists, as the line above has dealt with the other case.
    if (order == "createSheetIfNotExist") return "";
    if (order == "deleteSheetIfExist") return Delete(range), "";

    // The orders above work without a sheet; those below need one. The order matters for unknown
    // orders too: without a sheet they end here and not at the exception further down.
    if (!HasSheet(range)) throw Reply::Text(fmt::format("<html>Exception: there is no sheet {}</html>", range.name));
    if (order == "getLastRow") return std::to_string(Last(range, "row"));
    if (order == "getRange") return WriteJson(ReadGrid(range));
    if (order == "getValue") return Read(range, 0, 0);
    if (order == "getDataRange")
    {
        // The range is this function's own copy, so the reply still names the width and height
        // that were asked for. An empty sheet gives 0 for both, and the value [].
        range.width = Last(range, "col");
        range.height = Last(range, "row");
        return WriteJson(ReadGrid(range));
    }
    if (order == "getRow" || order == "getCol")
    {
        JsonArray cells;
        const bool isRow = order == "getRow";
        // A row runs to the right by the width and a column runs down by the height; both come out
        // as one flat list. From row 2, column 3 and width 2, getRow reads (2,3) and (2,4).
        for (int i = 0; i < (isRow ? range.width : range.height); ++i) cells.emplace_back(Read(range, isRow ? 0 : i, isRow ? i : 0));
        return WriteJson(cells);
    }
    // The text of the form is stored unparsed, unlike the lists below, which have to be JSON.
    if (order == "setValue") return Write(range, 0, 0, Json(value)), "";
    if (order == "setColor") return ""; // a sheet here has none
    if (order != "setRow" && order != "setCol" && order != "setRange") throw std::invalid_argument("there is no order " + order);

    const Json cells = ParseJson(value);
    // The list decides how much is written, not the width and height of the range. For setRange it
    // is a list of rows, which may differ in length: [["a","b"],["c"]] at row 2, column 1 fills
    // (2,1), (2,2) and (3,1).
    for (int i = 0; i < int(cells.as_array().size()); ++i)
    {
        const Json& cell = cells.get_array()[size_t(i)];
        if (order != "setRange") Write(range, order == "setRow" ? 0 : i, order == "setRow" ? i : 0, cell);
        else
            for (int j = 0; j < int(cell.as_array().size()); ++j) Write(range, i, j, cell.get_array()[size_t(j)]);
    }
    return "";
}

Reply Answer(const Request& request)
{
    // Not const, because reading a missing field with [] adds it as an empty string.
    Form form = Request::Values(request.Text());
    // Asks contains first, so a number left out is 1 and is not parsed from an empty text.
    const auto number = [&](const char* name) { return form.contains(name) ? Command::Number(form[name]) : 1; };
    const Range range{form["sheetId"], form["sheetName"], number("row"), number("col"), number("width"), number("height")};
    // A string for each order, so a list travels as JSON text inside the JSON of the reply.
    const std::string value = Obey(form["order"], range, form["value"]);
    return Reply::Of(JsonObject{{"sheetId", range.id},
                                {"sheetName", range.name},
                                {"row", range.row},
                                {"col", range.column},
                                {"width", range.width},
                                {"height", range.height},
                                {"order", form["order"]},
                                {"result", "success"},
                                {"value", value}});
}

// The key of sheet_cells covers the place of a cell, so writing there again replaces its text.
const WebService sheetService({.name = "sheets",
                               .tables = "CREATE TABLE IF NOT EXISTS sheets (id TEXT, name TEXT, PRIMARY KEY (id, name));"
                                         "CREATE TABLE IF NOT EXISTS sheet_cells (id TEXT, name TEXT, row INTEGER, col INTEGER, text TEXT, "
                                         "PRIMARY KEY (id, name, row, col))",
                               .routes = {{"", Answer}}});

/// Whichever spreadsheet has it. A new one is the designers'.
Range SheetNamed(const std::string& name)
{
    using Q7NModule::ConfigurationSystem::Configuration;
    const auto id = Database::Find("SELECT id FROM sheets WHERE name = ?", {name});
    // Creates nothing: an unknown name gives a range whose sheet is empty until Fill makes it.
    return {id ? *id : Configuration::Get<std::string>("LevelSheet_Id", ""), name};
}

std::string Show(const Range& sheet)
{
    std::string text;
    const int rows = Last(sheet, "row"), columns = Last(sheet, "col");
    // Two rows of two cells become a, tab, b, line break, c, tab, d, line break. With no filled
    // cells both counts are 0 and the text is empty.
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) text += Read(sheet, row, column) + (column + 1 < columns ? '\t' : '\n');
    return text;
}

/// As it is shown: lines of cells with tabs between them.
std::string Fill(const Range& sheet, std::string text)
{
    // Line breaks at the end would count as more rows. A text of nothing but breaks is emptied,
    // since npos + 1 is 0.
    text.erase(text.find_last_not_of("\r\n") + 1);
    int row = 0;
    Database::Transaction([&]
    {
        // Cells of a longer or wider old version must not remain, and Create needs the name to be
        // free. Both happen in one transaction with the filling.
        Delete(sheet);
        Create(sheet);
        std::istringstream lines(text);
        // An empty line writes no cell but still counts as a row, so the lines after it keep their
        // places.
        for (std::string line; std::getline(lines, line); ++row)
        {
            int column = 0;
            // Trim also takes off the carriage return that getline leaves at the end of a line.
            // Cells are stored as strings, so 007 stays 007.
            for (const auto cell : std::views::split(std::string_view(line), '\t'))
                Write(sheet, row, column++, Json(Engine::Trim(std::string_view(cell.begin(), cell.end()))));
        }
    });
    return fmt::format("the sheet {} has {} rows now", sheet.name, row);
}

const Command sheetCommand("sheet", "[NAME] [FILE]", "lists the makers' spreadsheets, shows one, or fills it with a file of that form",
                           [](const Words& words)
{
    std::string text;
    if (words.empty())
        for (const Row& row : Database::Run("SELECT name FROM sheets ORDER BY rowid")) text += row[0] + "\n";
    else if (words.size() == 1) text = Show(SheetNamed(words[0]));
    else return Fill(SheetNamed(words[0]), Engine::ReadFile(words[1]));
    // Said when there are no sheets, and also when the named one is unknown or has no filled cell.
    return text.empty() ? "there is none" : text;
});

}

}
