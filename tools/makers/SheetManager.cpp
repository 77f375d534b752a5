/*
 * Reads and changes a spreadsheet by sending orders to a script over HTTP. The public methods turn
 * their arguments into form fields with Place and With, then go through Ask if they want a value
 * or Tell if success is enough; both rest on Post. Post sends the order and sorts out what went
 * wrong: the caller gets an empty optional or false, and the reason stays in failure. A value
 * comes back as text inside the JSON answer, and Ask turns it into the wanted type.
 */
#include "tools/makers/SheetManager.h"

#include "engine/core/Words.h"
#include "engine/net/Http.h"
#include "foundation/config/Configuration.h"
#include "game/Prelude.h"

namespace Q7NModule::GoogleSpreadSheet
{

using namespace Engine;

std::string GoogleData::ToString() const
{
    return fmt::format("GoogleData: \nsheetId: {}\nsheetName: {}\ncol: {}\nrow: {}\nwidth: {}\nheight: {}\norder: {}\nresult: {}\nmsg: {}\n"
                       "value: {}\n",
                       sheetId, sheetName, col, row, width, height, order, result, msg, value);
}

/// A failed script answers with a page.
static std::string GetErrorMsg(const std::string& page)
{
    // From "<p>Exception: No such sheet</p>" it takes "No such sheet". If a tag follows the sign
    // at once, the search goes on to the next one. A page without a usable sign is returned whole,
    // so the reason is not lost.
    constexpr std::string_view sign = "Exception: ";
    for (size_t at = page.find(sign); at != page.npos; at = page.find(sign, at + 1))
    {
        // Without a further tag find gives npos, and min turns that into the end of the page.
        const size_t begin = at + sign.size(), end = std::min(page.find('<', begin), page.size());
        if (end > begin) return std::string(Trim(std::string_view(page).substr(begin, end - begin)));
    }
    return page;
}

auto GoogleSheetManager::Post(const char* order, Fields fields) const -> Answer<GoogleData>
{
    // What each request needs is put in front here, so the callers give no more than the fields of
    // their own order.
    fields.insert(fields.begin(), {{"order", order}, {"sheetId", sheetId}});
    const std::string url = ConfigurationSystem::Configuration::Get<std::string>("Sheets_Url", "");
    Q7NLogger::Log("sending request...");
    HttpRequest request = HttpRequest::Form(url, fields);
    request.timeout = patience;
    const HttpResponse response = co_await Http::Send(std::move(request));
    // Overwritten by each request, and emptied when one gets through, so it tells of the latest
    // answer and has to be read before the next order.
    failure = response.Failure();
    if (!failure.empty())
    {
        Q7NLogger::LogWarning("{} did not reach the spreadsheet: {}", order, failure);
        co_return std::nullopt;
    }
    Q7NLogger::Log("done: True");
    if (logResponse) Q7NLogger::Log("respond: {}", response.body);
    // An empty body is no transport failure, so a reason is written here; otherwise the caller
    // would find none.
    if (response.body.empty())
    {
        failure = "it says nothing";
        co_return std::nullopt;
    }
    GoogleData data;
    try
    {
        FromJson(data, ParseJson(response.body));
    }
    catch (const JsonError& error)
    {
        Q7NLogger::LogError("json deserialize error: {}, respond text={}", error.what(), response.body);
        // An answer that is not JSON is treated like a refusal by the script and takes the same
        // way out below. The whole of data is replaced, so nothing half read remains in it.
        data = {.result = "error", .msg = GetErrorMsg(response.body)};
    }
    // The word "error" alone marks a refusal; any other result counts as success.
    if (data.result != "error") co_return data;
    failure = data.msg;
    Q7NLogger::LogWarning("{} was refused: {}", order, data.ToString());
    co_return std::nullopt;
}

template <class T> auto GoogleSheetManager::Ask(const char* order, Fields fields) const -> Answer<T>
{
    // The fields are taken by value because this coroutine may go on after its caller has
    // returned. The order is a bare pointer and has to live as long, which the literals passed in
    // this code do.
    const std::optional<GoogleData> data = co_await Post(order, std::move(fields));
    if (!data) co_return std::nullopt;
    // Text is handed over as it is, even when it is empty: an empty cell is a valid answer here.
    if constexpr (std::same_as<T, std::string>) co_return data->value;
    else
    {
        T value{};
        if constexpr (std::same_as<T, bool> || std::same_as<T, int>)
        {
            // Small letters let "TRUE" be read as true; digits are not changed by it. What still
            // cannot be read gives no value rather than a false or 0 that looks real.
            if (!FromText(value, InSmallLetters(data->value)))
            {
                Q7NLogger::LogWarning("{} has an answer that cannot be read: {}", order, data->ToString());
                co_return std::nullopt;
            }
        }
        else
        {
            // The request itself went well, so failure stays empty here. That tells a missing
            // value from a refused order.
            if (data->value.empty()) co_return std::nullopt;
            FromJson(value, ParseJson(data->value));
        }
        co_return value;
    }
}

Task<bool> GoogleSheetManager::Tell(const char* order, Fields fields) const
{
    // The data of the answer is dropped: what counts is that Post brought one.
    co_return (co_await Post(order, std::move(fields))).has_value();
}

// Everything travels as form text, so the numbers are written out here.
static std::vector<std::pair<std::string, std::string>> Place(std::string sheetName, int row, int col)
{
    return {{"sheetName", std::move(sheetName)}, {"row", std::to_string(row)}, {"col", std::to_string(col)}};
}

static std::vector<std::pair<std::string, std::string>> With(std::vector<std::pair<std::string, std::string>> fields,
                                                             std::vector<std::pair<std::string, std::string>> more)
{
    // Both lists came by value, so the texts are moved and not copied. The added fields stand
    // after the place.
    std::ranges::move(more, std::back_inserter(fields));
    return fields;
}

/// Every document has a sheet, and whoever reads a whole one expects something in it.
template <class T> static std::optional<T> NotedIfNone(std::optional<T> all)
{
    // Notes it in the log and passes the answer on unchanged, so the caller still has to test it.
    if (!all) Q7NLogger::Log("result.value == null");
    return all;
}

auto GoogleSheetManager::GetRange(std::string sheetName, int row, int col, int width, int height) const -> Answer<Grid>
{
    // No coroutine itself: the fields are built at once and the task of Ask is handed on.
    return Ask<Grid>("getRange",
                     With(Place(std::move(sheetName), row, col), {{"width", std::to_string(width)}, {"height", std::to_string(height)}}));
}
auto GoogleSheetManager::GetRow(std::string sheetName, int row, int col, int width) const -> Answer<Cells>
{
    return Ask<Cells>("getRow", With(Place(std::move(sheetName), row, col), {{"width", std::to_string(width)}}));
}
auto GoogleSheetManager::GetColumn(std::string sheetName, int row, int col, int height) const -> Answer<Cells>
{
    return Ask<Cells>("getCol", With(Place(std::move(sheetName), row, col), {{"height", std::to_string(height)}}));
}
auto GoogleSheetManager::GetDataRange(std::string sheetName) const -> Answer<Grid>
{
    // Awaited here, unlike the readers above, since the note can be made only when the answer is
    // there.
    co_return NotedIfNone(co_await Ask<Grid>("getDataRange", {{"sheetName", std::move(sheetName)}}));
}
auto GoogleSheetManager::GetValue(std::string sheetName, int row, int col) const -> Answer<std::string>
{
    return Ask<std::string>("getValue", Place(std::move(sheetName), row, col));
}
auto GoogleSheetManager::GetSheetNames() const -> Answer<Cells> { co_return NotedIfNone(co_await Ask<Cells>("getSheetNames")); }
auto GoogleSheetManager::HasSheet(std::string sheetName) const -> Answer<bool>
{
    return Ask<bool>("hasSheet", {{"sheetName", std::move(sheetName)}});
}
auto GoogleSheetManager::GetLastRow(std::string sheetName) const -> Answer<int>
{
    return Ask<int>("getLastRow", {{"sheetName", std::move(sheetName)}});
}
auto GoogleSheetManager::GetFirstEmptyRow(std::string sheetName) const -> Answer<int>
{
    const std::optional<int> last = co_await GetLastRow(std::move(sheetName));
    // A last row of 7 gives 8, and 0 gives 1. If the question failed there is no row to name, and
    // that is passed on instead of a guess.
    co_return last ? std::optional(*last + 1) : std::nullopt;
}

Task<bool> GoogleSheetManager::SetRange(std::string sheetName, int row, int col, Grid values) const
{
    // The whole grid goes as one JSON text in a single field, the same form in which Ask reads a
    // grid back.
    return Tell("setRange", With(Place(std::move(sheetName), row, col), {{"value", WriteJson(ToJson(values))}}));
}
Task<bool> GoogleSheetManager::SetRow(std::string sheetName, int row, int col, Cells values) const
{
    return Tell("setRow", With(Place(std::move(sheetName), row, col), {{"value", WriteJson(ToJson(values))}}));
}
Task<bool> GoogleSheetManager::SetColumn(std::string sheetName, int row, int col, Cells values) const
{
    return Tell("setCol", With(Place(std::move(sheetName), row, col), {{"value", WriteJson(ToJson(values))}}));
}
Task<bool> GoogleSheetManager::SetValue(std::string sheetName, int row, int col, std::string value) const
{
    // A single value goes without JSON, so it is not put in quotes; GetValue likewise takes it
    // back as plain text.
    return Tell("setValue", With(Place(std::move(sheetName), row, col), {{"value", std::move(value)}}));
}
Task<bool> GoogleSheetManager::SetColor(std::string sheetName, int row, int col, int width, int height, std::string color) const
{
    // The color travels in the field that holds the content in the other orders.
    return Tell("setColor", With(Place(std::move(sheetName), row, col),
                                 {{"width", std::to_string(width)}, {"height", std::to_string(height)}, {"value", std::move(color)}}));
}
Task<bool> GoogleSheetManager::CreateSheet(std::string sheetName) const
{
    return Tell("createSheet", {{"sheetName", std::move(sheetName)}});
}
Task<bool> GoogleSheetManager::CreateSheetIfNotExist(std::string sheetName) const
{
    // Whether the sheet exists is left to the script, which takes one request instead of a
    // HasSheet followed by a CreateSheet.
    return Tell("createSheetIfNotExist", {{"sheetName", std::move(sheetName)}});
}
Task<bool> GoogleSheetManager::DeleteSheetIfExist(std::string sheetName) const
{
    return Tell("deleteSheetIfExist", {{"sheetName", std::move(sheetName)}});
}

}
