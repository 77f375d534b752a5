// Keeps for each account the few values that other players get to see.

#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

// The parts of a record that a request can change. KeepCommonRecord passes over whatever else a
// request contains, so "userId" cannot be overwritten.
constexpr std::array commonMaps{"intDataMap", "floatDataMap", "stringDataMap"};

Engine::JsonObject NewCommonRecord(const std::string& user)
{
    Engine::JsonObject record{{"userId", user}};
    // All the maps are there from the start, if empty, because KeepCommonRecord calls as_object()
    // on them, which throws for a member that is no object.
    for (const char* map : commonMaps) record[map].emplace_object();
    return record;
}

std::optional<Engine::JsonObject> CommonRecordOf(const std::string& user)
{
    const auto text = Database::Find("SELECT record FROM common_records WHERE user = ?", {user});
    return text ? std::optional(Engine::ParseJson(*text).as_object()) : std::nullopt;
}

// Lays the changes over the given record, entry by entry, then stores and returns the result. The
// caller's choice of record makes the difference: a new one gives a replacement, the stored one an
// update. If intDataMap holds a=1, b=2 and the changes say b=3, an update keeps a=1 and a
// replacement has b=3 alone.
Reply KeepCommonRecord(const std::string& user, Engine::JsonObject record, const Engine::Json& changes)
{
    // A map that is absent from the changes, or is no object, is skipped and keeps its entries.
    for (const char* map : commonMaps)
        if (const Engine::JsonObject* entries = Engine::Member(changes, map).if_object())
            for (const auto& entry : *entries) record[map].as_object()[entry.key()] = entry.value();
    Database::Run("INSERT OR REPLACE INTO common_records VALUES (?, ?)", {user, Engine::WriteJson(record)});
    return Reply::Success({{"common", record}});
}

Reply CreateCommonRecord(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    // A record that exists is never overwritten here. The null stands for no changes, so the new
    // record is stored with empty maps.
    return CommonRecordOf(user) ? Reply::Failure("The account has a record") : KeepCommonRecord(user, NewCommonRecord(user), nullptr);
}

Reply ReadCommonRecord(const Request& request)
{
    const auto record = CommonRecordOf(Accounts::UserOf(request));
    return record ? Reply::Success({{"common", *record}}) : Reply::Failure("The account has no record");
}

Reply ReplaceCommonRecord(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    return KeepCommonRecord(user, NewCommonRecord(user), request.Json());
}

Reply UpdateCommonRecord(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    // An account without a record gets a new one, so an update works without a Create before it.
    return KeepCommonRecord(user, CommonRecordOf(user).value_or(NewCommonRecord(user)), request.Json());
}

const WebService commonRecordService({.name = "common",
                                      .tables = "CREATE TABLE IF NOT EXISTS common_records (user TEXT PRIMARY KEY, record TEXT)",
                                      .routes = {{"/Create", CreateCommonRecord},
                                                 {"/Read", ReadCommonRecord},
                                                 {"/Replace", ReplaceCommonRecord},
                                                 {"/Update", UpdateCommonRecord}}});

const Engine::ListEntry forgetsTheCommonRecord(Accounts::Deleted, 0, [](const std::string& user)
{ Database::Run("DELETE FROM common_records WHERE user = ?", {user}); });

}

}
