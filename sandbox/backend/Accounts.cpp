/*
 * Creates accounts, logs them in, ties them to social identities and deletes them, with all state
 * in three database tables. Creating an account or logging in opens a session, whose key later
 * requests carry in the "apikey" header; UserOf turns it back into the user, or throws the reply
 * that ends the request. Deleting marks the account, drops its identities and sessions, and then
 * runs the Deleted list, where other services drop what they keep. The commands work on the same
 * tables, for the user named or the one who logged in last.
 */
#include "sandbox/backend/Accounts.h"

#include "engine/core/Encoding.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

// The protocol hands an account's password to whoever shows its social identity, so the service has to keep it.
constexpr const char* accountTables = R"(
    CREATE TABLE IF NOT EXISTS accounts (user TEXT PRIMARY KEY, password TEXT, deleted INTEGER DEFAULT 0, last_login INTEGER);
    CREATE TABLE IF NOT EXISTS sessions (key TEXT PRIMARY KEY, user TEXT);
    CREATE TABLE IF NOT EXISTS identities (type TEXT, id TEXT, user TEXT, PRIMARY KEY (type, id)))";

// Sixteen random bytes become 32 hexadecimal digits. Passwords and session keys are both made
// here.
std::string NewSecret() { return Engine::ToHex(Engine::RandomBytes(16)); }

/// Sessions of other devices stay valid.
std::string OpenSession(const std::string& user)
{
    const std::string key = NewSecret();
    Database::Run("INSERT INTO sessions VALUES (?, ?)", {key, user});
    // last_login is a counter and no time: the highest in the table plus one. If the accounts have
    // 1 and 4, this login gets 5, and the very first gets 1 because IFNULL turns the missing
    // maximum into 0. The order therefore holds even when the world's clock is moved.
    Database::Run("UPDATE accounts SET last_login = (SELECT IFNULL(MAX(last_login), 0) + 1 FROM accounts) WHERE user = ?", {user});
    return key;
}

void EndSessions(const std::string& user) { Database::Run("DELETE FROM sessions WHERE user = ?", {user}); }

void DeleteAccount(const std::string& user)
{
    // The row stays, so that Login can answer "deleted" instead of "Wrong user or password".
    // Identities are really removed, which frees them for another account.
    Database::Run("UPDATE accounts SET deleted = 1 WHERE user = ?", {user});
    Database::Run("DELETE FROM identities WHERE user = ?", {user});
    EndSessions(user);
    Accounts::Deleted.Run(user);
}

struct SocialIdentity
{
    std::string type, id;

    explicit SocialIdentity(const Request& request) : type(request.Field("socialType")), id(request.Field("socialId"))
    {
        // Thrown from the constructor, so no handler goes on with half an identity. Type and id
        // together are the key of the table.
        if (type.empty() || id.empty()) throw Reply::Failure("Invalid input");
    }
    std::optional<std::string> Holder() const
    {
        return Database::Find("SELECT user FROM identities WHERE type = ? AND id = ?", {type, id});
    }
};

Reply CreateId(const Request&)
{
    const std::string user = Engine::ToHex(Engine::RandomBytes(12)), password = NewSecret();
    // The row must exist before OpenSession runs, or its UPDATE would find nothing to change and
    // the account would have no last_login.
    Database::Run("INSERT INTO accounts (user, password) VALUES (?, ?)", {user, password});
    return Reply::Success({{"userId", user}, {"password", password}, {"session", OpenSession(user)}});
}

Reply Login(const Request& request)
{
    const std::string user = request.Field("userId");
    // Nothing is found for an unknown user or for a wrong password, and both get the same answer.
    // The flag comes back as text, hence the comparison with "1".
    const auto deleted = Database::Find("SELECT deleted FROM accounts WHERE user = ? AND password = ?", {user, request.Field("password")});
    if (!deleted) return Reply::Failure("Wrong user or password");
    if (*deleted == "1") return Reply::Failure("The account was deleted", "deleted");
    return Reply::Success({{"session", OpenSession(user)}});
}

Reply DeleteId(const Request& request)
{
    DeleteAccount(Accounts::UserOf(request));
    return Reply::Success();
}

Reply GetSocialId(const Request& request)
{
    // Called only for its throw: the request needs a valid session, but whose it is plays no part
    // in the answer.
    Accounts::UserOf(request);
    const auto holder = SocialIdentity(request).Holder();
    if (!holder) return Reply::Failure("No account has this identity", "not found");
    // value() counts on an account row for the holder. DeleteAccount keeps to that, as it leaves
    // the row and removes the identities.
    return Reply::Success(
        {{"userId", *holder}, {"password", Database::Find("SELECT password FROM accounts WHERE user = ?", {*holder}).value()}});
}

Reply LinkSocialId(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const SocialIdentity identity(request);
    const auto holder = identity.Holder();
    // A free identity, or one the user already has, passes. One held by account A moves to account
    // B only if B's request names A as "previousId"; otherwise it stays with A.
    if (holder && holder != user && holder != request.Field("previousId")) return Reply::Failure("Another account has this identity");
    Database::Run("INSERT OR REPLACE INTO identities VALUES (?, ?, ?)", {identity.type, identity.id, user});
    return Reply::Success();
}

Reply UnlinkSocialId(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const SocialIdentity identity(request);
    // An identity that nobody holds gives an empty optional, which equals no user, so it gets the
    // same answer as one that belongs to somebody else.
    if (identity.Holder() != user) return Reply::Failure("This account does not have the identity", "not found");
    Database::Run("DELETE FROM identities WHERE type = ? AND id = ?", {identity.type, identity.id});
    return Reply::Success();
}

const WebService accountService({.name = "account",
                                 .tables = accountTables,
                                 .routes = {{"/CreateId", CreateId},
                                            {"/Login", Login},
                                            {"/DeleteId", DeleteId},
                                            {"/social/GetSocialId", GetSocialId},
                                            {"/social/LinkSocialId", LinkSocialId},
                                            {"/social/UnlinkSocialId", UnlinkSocialId}}});

const Command accountsCommand("accounts", "", "lists the accounts, the one that logged in last first", [](const Words&)
{
    std::vector<std::string> lines;
    // Deleted accounts are listed too, with the word "deleted" in place of the identities they no
    // longer have.
    for (const Row& row :
         Database::Run("SELECT user, IIF(deleted, 'deleted', (SELECT group_concat(type || ' ' || id, ', ') FROM identities "
                       "WHERE identities.user = accounts.user)) FROM accounts ORDER BY last_login DESC"))
        lines.push_back(fmt::format("{}  {}", row[0], row[1]));
    return lines.empty() ? "there is no account yet" : fmt::format("{}", fmt::join(lines, "\n"));
});

const Command expireCommand("expire", "[USER]", "ends the sessions of an account", [](const Words& words)
{
    const std::string user = Accounts::Named(words, 0);
    EndSessions(user);
    return fmt::format("the sessions of {} have expired", user);
});

const Command deleteCommand("delete", "[USER]", "deletes an account; its game learns of it at the next start", [](const Words& words)
{
    const std::string user = Accounts::Named(words, 0);
    // One transaction binds the account's own changes to those of the services on the Deleted
    // list.
    Database::Transaction([&] { DeleteAccount(user); });
    return fmt::format("{} is deleted", user);
});

}

std::string Accounts::UserOf(const Request& request)
{
    if (auto user = Database::Find("SELECT user FROM sessions WHERE key = ?", {request.Header("apikey")})) return *user;
    // Because this is thrown, handlers can use UserOf in the middle of an expression without a
    // check of their own. A request without the header ends here too, since an empty key matches
    // no session.
    throw Reply::Of(Engine::JsonObject{{"message", "Invalid authentication credentials"}});
}

std::string Accounts::Named(const Words& words, size_t index)
{
    // A deleted account is not found either way, so commands cannot act on one.
    const auto user = index < words.size() ? Database::Find("SELECT user FROM accounts WHERE user = ? AND NOT deleted", {words[index]})
                                           : Database::Find("SELECT user FROM accounts WHERE NOT deleted ORDER BY last_login DESC LIMIT 1");
    if (!user && index >= words.size()) throw std::invalid_argument("there is no account yet: start the game once");
    if (!user) throw std::invalid_argument("there is no such account; \"sandbox accounts\" lists them");
    return *user;
}

}
