// Keeps for each account its social id and the sum of its purchases. An account sees the records of its own social id only.

#include "engine/core/Describe.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

namespace
{

// What the record column stores and the replies send, as JSON. The social id is not part of it: it
// has a column of its own, by which RecordsOfThePerson searches.
struct UserRecord
{
    DESCRIBE_RECORD(UserRecord, userId, repoId, isRich, purchaseCount, purchaseSum, lastPurchaseItem, dataMap, createdAt, updatedAt,
                    lastPurchaseAt)
    std::string userId, repoId;
    bool isRich = false;
    int purchaseCount = 0;
    float purchaseSum = 0;
    std::string lastPurchaseItem;
    std::map<std::string, Engine::Json> dataMap;
    // Members are initialized in the order of their declaration, so updatedAt can copy createdAt
    // and a new record starts with two equal moments.
    Engine::DateTime createdAt = WorldTime(), updatedAt = createdAt;
    std::optional<Engine::DateTime> lastPurchaseAt;
};

UserRecord ParseUserRecord(const Engine::Json& json)
{
    UserRecord record;
    Engine::FromJson(record, json);
    return record;
}

/// A new one where there is none.
UserRecord UserRecordOf(const std::string& user)
{
    const auto text = Database::Find("SELECT record FROM user_records WHERE user = ?", {user});
    // The new record exists in memory only, until KeepUserRecord writes it.
    return text ? ParseUserRecord(Engine::ParseJson(*text)) : UserRecord{.userId = user};
}

// Stamps the record, stores it under its userId and replies with it. For a known user only the
// record column is replaced, so the social id noted earlier survives; a new row starts with NULL
// there.
Reply KeepUserRecord(UserRecord record, std::string repoId)
{
    record.repoId = std::move(repoId);
    record.updatedAt = WorldTime();
    Database::Run("INSERT INTO user_records VALUES (?, NULL, ?) ON CONFLICT (user) DO UPDATE SET record = excluded.record",
                  {record.userId, Engine::WriteJson(Engine::ToJson(record))});
    return Reply::Success({{"user", Engine::ToJson(record)}});
}

// The user's own record comes first and is there even if nothing is stored yet. Others that share
// the social id follow only if identities lists that id for this user. The query leaves out the
// user himself, or SumUserRecords would count him twice.
std::vector<UserRecord> RecordsOfThePerson(const Request& request)
{
    const std::string user = Accounts::UserOf(request), socialId = request.Field("socialId");
    std::vector<UserRecord> records{UserRecordOf(user)};
    if (!Database::Find("SELECT user FROM identities WHERE user = ? AND id = ?", {user, socialId})) return records;
    for (const Row& row : Database::Run("SELECT user FROM user_records WHERE social = ? AND user != ?", {socialId, user}))
        records.push_back(UserRecordOf(row[0]));
    return records;
}

Reply CreateUserRecord(const Request& request)
{
    // Creating again resets nothing: a stored record comes back with its purchases and createdAt,
    // and only updatedAt moves on.
    const UserRecord record = UserRecordOf(Accounts::UserOf(request));
    return KeepUserRecord(record, record.repoId);
}

Reply ReadUserRecords(const Request& request) { return Reply::Success({{"user", Engine::ToJson(RecordsOfThePerson(request))}}); }

Reply SumUserRecords(const Request& request)
{
    // Two accounts with 2 purchases for 5 and 1 purchase for 3 give a count of 3 and a sum of 8.
    double count = 0, sum = 0;
    for (const UserRecord& record : RecordsOfThePerson(request))
    {
        count += record.purchaseCount;
        sum += record.purchaseSum;
    }
    return Reply::Success({{"response", Engine::JsonObject{{"purchaseCount", count}, {"purchaseSum", sum}}}});
}

Reply ReplaceUserRecord(const Request& request)
{
    UserRecord record = ParseUserRecord(request.Json().at("newData"));
    // KeepUserRecord takes userId as the key of the row, so whatever newData says there is
    // replaced by the account of the request.
    record.userId = Accounts::UserOf(request);
    return KeepUserRecord(record, request.Field("repoId"));
}

Reply CountPurchase(const Request& request)
{
    UserRecord record = UserRecordOf(Accounts::UserOf(request));
    float price = 0;
    // Checked before the record changes. A single NaN or infinity would stay in the stored sum
    // through all later additions.
    if (!Engine::FromText(price, request.Field("purchaseSum")) || !std::isfinite(price)) return Reply::Failure("Invalid input");
    record.isRich = true;
    ++record.purchaseCount;
    record.purchaseSum += price;
    record.lastPurchaseItem = request.Field("purchaseItem");
    record.lastPurchaseAt = WorldTime();
    return KeepUserRecord(record, request.Field("repoId"));
}

Reply NoteSocialId(const Request& request)
{
    const std::string user = Accounts::UserOf(request), socialId = request.Field("socialId");
    if (socialId.empty()) return Reply::Failure("Invalid input");
    // The record is stored first, because the UPDATE below changes nothing for an account that has
    // no row yet.
    const Reply reply = KeepUserRecord(UserRecordOf(user), request.Field("repoId"));
    Database::Run("UPDATE user_records SET social = ? WHERE user = ?", {socialId, user});
    return reply;
}

// The path /users/user/Read finds the service by its first segment and then the route by the rest,
// /user/Read. KeepUserRecord's ON CONFLICT relies on user being the primary key.
const WebService userRecordService({.name = "users",
                                    .tables = "CREATE TABLE IF NOT EXISTS user_records (user TEXT PRIMARY KEY, social TEXT, record TEXT)",
                                    .routes = {{"/user/Create", CreateUserRecord},
                                               {"/user/Read", ReadUserRecords},
                                               {"/user/ReadAll", SumUserRecords},
                                               {"/user/Replace", ReplaceUserRecord},
                                               {"/user/UpdatePurchase", CountPurchase},
                                               {"/user/UpdateSocial", NoteSocialId}}});

// With the row gone, its purchases also drop out of the sums of other accounts with the same
// social id.
const Engine::ListEntry forgetsTheUserRecord(Accounts::Deleted, 0, [](const std::string& user)
{ Database::Run("DELETE FROM user_records WHERE user = ?", {user}); });

}

}
