// Keeps each account's save. One device owns it, and the uploads of any other are refused.

#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

namespace
{

// cloud_stamps keeps the ticks of the stamps given out, for all accounts together. Its primary key
// is what makes a second use of the same ticks fail in NewStamp.
constexpr const char* cloudTables = R"(
    CREATE TABLE IF NOT EXISTS cloud_saves (user TEXT PRIMARY KEY, device TEXT, stamp TEXT, data TEXT);
    CREATE TABLE IF NOT EXISTS cloud_stamps (ticks INTEGER PRIMARY KEY))";

struct CloudSave
{
    std::string device, stamp;
    Engine::JsonObject data; // texts by key

    static std::optional<CloudSave> Of(const std::string& user)
    {
        const auto rows = Database::Run("SELECT device, stamp, data FROM cloud_saves WHERE user = ?", {user});
        if (rows.empty()) return std::nullopt;
        return CloudSave{rows[0][0], rows[0][1], Engine::ParseJson(rows[0][2]).as_object()};
    }
};

/// The time, but never one that was given out before: the world's clock may stand still, or be set back.
std::string NewStamp()
{
    constexpr int64_t step = Engine::TimeSpan::TicksPerMillisecond;
    // Rounded down to whole milliseconds, because the text shows no more: two counts within one
    // millisecond would be different rows but read the same. The insert returns no row when the
    // ticks are taken, so the loop tries the next millisecond until one is free.
    int64_t ticks = WorldTime().Ticks() / step * step;
    while (Database::Run("INSERT OR IGNORE INTO cloud_stamps VALUES (?) RETURNING ticks", {ticks}).empty()) ticks += step;
    return Engine::DateTime(ticks, Engine::DateTime::Kind::Utc).ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
}

// Writes the whole row, so the given device becomes the owner. The device has to keep the stamp it
// gets back, since LoadSave compares it to tell whether both sides are equal.
Reply KeepSave(const std::string& user, const std::string& device, const Engine::JsonObject& data)
{
    const std::string stamp = NewStamp();
    Database::Run("INSERT OR REPLACE INTO cloud_saves VALUES (?, ?, ?, ?)", {user, device, stamp, Engine::WriteJson(data)});
    return Reply::Success({{"lastUpdatedAt", stamp}});
}

/// "deviceId=…&maps[key]=…"
struct SaveForm
{
    std::string device, stamp;
    Engine::JsonObject data;

    SaveForm(const Request& request, const std::string& mapName)
    {
        // An entry's key stands between the brackets. With the map name "maps", "maps[coins]" has
        // 11 characters; the key starts at 5 and is 11 - 4 - 2 = 5 long, which gives "coins".
        // Other names are ignored.
        for (const auto& [name, value] : Request::Values(request.Text()))
        {
            if (name == "deviceId") device = value;
            else if (name == "lastUpdatedAt") stamp = value;
            else if (name.starts_with(mapName + "[") && name.ends_with(']'))
                data[name.substr(mapName.size() + 1, name.size() - mapName.size() - 2)] = value;
        }
        // A form without entries is refused, so ReplaceSave cannot put an empty save in place of a
        // full one.
        if (device.empty() || data.empty()) throw Reply::Failure("Invalid input");
    }
};

Reply LoadSave(const Request& request, bool onlyIfNotEqual)
{
    const std::optional<CloudSave> save = CloudSave::Of(Accounts::UserOf(request));
    if (!save) return Reply::Failure("The account has no save", "firstSync");
    // Equal means that the same device owns the save and knows its latest stamp. When a match
    // would keep the data from being sent, the number of keys the device has must agree as well:
    // with 40 keys saved, "keyCounts" has to be 40.
    const bool isEqual = save->device == request.Field("deviceId") && save->stamp == request.Field("lastUpdatedAt") &&
                         (!onlyIfNotEqual || Engine::Member(request.Json(), "keyCounts") == Engine::Json(save->data.size()));
    if (isEqual && onlyIfNotEqual) return Reply::Success({{"isEqual", true}});
    return Reply::Success({{"isEqual", isEqual}, {"lastUpdatedAt", save->stamp}, {"serverData", save->data}});
}

/// The player has chosen this device's data, so the save becomes this device's.
Reply ReplaceSave(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const SaveForm form(request, "clientData");
    const std::optional<CloudSave> save = CloudSave::Of(user);
    // Only when device, stamp and data all agree is there nothing to do, and then the old stamp
    // stays valid. A difference in one of them is enough to write the save anew.
    if (save && save->device == form.device && save->stamp == form.stamp && save->data == form.data)
        return Reply::Failure("The data is the same", "No Need for Data Sync");
    return KeepSave(user, form.device, form.data);
}

Reply UpdateSave(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const SaveForm form(request, "maps");
    // An account without a save starts with an empty one that belongs to the asking device, so its
    // first upload passes the check below.
    CloudSave save = CloudSave::Of(user).value_or(CloudSave{.device = form.device});
    if (save.device != form.device) return Reply::Failure("Unauthorized device");
    // Keys that the form leaves out keep their values: a=1, b=2 updated with b=3 gives a=1, b=3.
    // Only ReplaceSave makes keys disappear.
    for (const auto& member : form.data) save.data[member.key()] = member.value();
    return KeepSave(user, form.device, save.data);
}

Reply HandSaveToDevice(const Request& request)
{
    const std::string user = Accounts::UserOf(request), device = request.Field("deviceId");
    if (device.empty()) return Reply::Failure("Invalid input");
    // Data and stamp stay as they are; only the owner changes, and from then on UpdateSave refuses
    // the former device. An account without a save has no row to change, and still gets success.
    Database::Run("UPDATE cloud_saves SET device = ? WHERE user = ?", {device, user});
    return Reply::Success();
}

const WebService cloudService({.name = "cloud",
                               .tables = cloudTables,
                               .routes = {{"/LoadData", [](const Request& request) { return LoadSave(request, false); }},
                                          {"/LoadDataIfNotEqual", [](const Request& request) { return LoadSave(request, true); }},
                                          {"/ReplaceDataIfNotEqual", ReplaceSave},
                                          {"/UpdateData", UpdateSave},
                                          {"/UpdateDeviceId", HandSaveToDevice}}});

// The stamps in cloud_stamps are left alone, so a later save cannot get one that the deleted save
// has had.
const Engine::ListEntry forgetsTheSave(Accounts::Deleted, 0,
                                       [](const std::string& user) { Database::Run("DELETE FROM cloud_saves WHERE user = ?", {user}); });

// The return type is spelled out because one return gives a literal and the other a string, from
// which none could be deduced.
const Command cloudCommand("cloud", "[USER]", "shows the cloud save of an account", [](const Words& words) -> std::string
{
    const std::optional<CloudSave> save = CloudSave::Of(Accounts::Named(words, 0));
    if (!save) return "the account has no save";
    std::string lines = fmt::format("of {}, at {}", save->device, save->stamp);
    // as_string() throws for anything but a text; SaveForm puts only texts into the data.
    for (const auto& member : save->data)
        lines += fmt::format("\n{}: {}", std::string_view(member.key()), std::string_view(member.value().as_string()));
    return lines;
});

}

}
