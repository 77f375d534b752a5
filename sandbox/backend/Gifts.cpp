// Keeps each player's gifts until the game says that it has them.
#include "engine/resources/Resources.h"
#include "game/data/Items.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "platform/store/MarrowbyInstance.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"

#include <set>

namespace Sandbox
{

namespace
{

// Loading removes nothing: a gift is offered again, oldest first, until one of the two receiving
// routes deletes it.
Reply LoadGifts(const Request& request)
{
    Engine::JsonArray items;
    for (const Row& row :
         Database::Run("SELECT id, item, count, message FROM gifts WHERE user = ? ORDER BY id", {Accounts::UserOf(request)}))
        items.push_back(Engine::JsonObject{{"_id", row[0]},
                                           {"type", "inventory"},
                                           {"itemId", row[1]},
                                           {"itemName", row[1]},
                                           {"itemCount", std::stoi(row[2])},
                                           {"inGameNotiMsg", row[3]}});
    return Reply::Success({{"items", items}});
}

/// All of them, or none when one has been taken already: so two phones cannot both have it.
Reply TakeGifts(const Request& request, const Engine::JsonArray& ids)
{
    const std::string user = Accounts::UserOf(request);
    // The DELETE is the check as well. RETURNING gives a row only if the gift was still there and
    // belonged to this user, so nothing can come between looking and taking.
    for (const Engine::Json& id : ids)
        if (Database::Run("DELETE FROM gifts WHERE user = ? AND id = ? RETURNING id", {user, std::string_view(id.as_string())}).empty())
            throw Reply::Failure("no such gift");
    return Reply::Success();
}

// One gift takes the same way as several, in an array of one element. A request without "itemId"
// gives an empty id, which matches no gift.
Reply TakeOneGift(const Request& request) { return TakeGifts(request, Engine::JsonArray(1, Engine::Json(request.Field("itemId")))); }
// The parsed body is a temporary, but it lives until the whole return expression is done, so the
// array can be passed by reference.
Reply TakeSeveralGifts(const Request& request) { return TakeGifts(request, request.Json().at("itemIds").as_array()); }

// With AUTOINCREMENT an id is not used again after its gift is gone, so a late or repeated request
// for an old gift cannot take a newer one.
const WebService giftService(
    {.name = "gifts",
     .tables = "CREATE TABLE IF NOT EXISTS gifts (id INTEGER PRIMARY KEY AUTOINCREMENT, user TEXT, item TEXT, count INTEGER, message TEXT)",
     .routes = {{"/LoadItems", LoadGifts}, {"/ReceiveItems", TakeOneGift}, {"/ReceiveMultipleItems", TakeSeveralGifts}}});

/// Items, what the shop sells, and commands.
std::set<std::string, std::less<>> KnownGifts()
{
    // std::less<> lets CheckGift look up a string_view without making a string of it, and the
    // set's order makes the list in its message alphabetical.
    std::set<std::string, std::less<>> names;
    for (const ItemKind& kind : ItemKind::All()) names.emplace(kind.id);
    Q7NPlatform::Store::MarrowbyScriptable catalogue;
    Engine::FromJson(catalogue, Engine::ParseJson(Engine::Resources::Load<Engine::TextAsset>("MarrowbyScriptable")->text));
    for (const auto& item : catalogue.inventoryItems) names.insert(item.id);
    for (const auto& item : catalogue.shopItems) names.insert(item.id);
    for (const std::string_view command : KasbrinRewardHelper::Commands.Places()) names.emplace(command);
    return names;
}

/// The game would keep any other for a later version, and the player would wait in vain.
void CheckGift(std::string_view item)
{
    const auto names = KnownGifts();
    // The ending is cut for the look-up only: "coin_pkg" is checked as "coin", while the command
    // stores the word as it was typed.
    if (item.ends_with("_pkg")) item.remove_suffix(4); // the shop's items may have it
    if (!names.contains(item))
        throw std::invalid_argument(fmt::format("there is no \"{}\"; a gift is one of: {}", item, fmt::join(names, ", ")));
}

const Command giftCommand("gift", "ITEM COUNT [MESSAGE] [USER]", "sends a gift, for the next start: coin, hammer, jellybundle, level…",
                          [](const Words& words)
{
    // Checked before anything is written, so an unknown item leaves no row behind.
    CheckGift(words[0]);
    // The user is the fourth word, so naming one takes a message before it. Without it the gift
    // goes to the account that logged in last.
    const std::string user = Accounts::Named(words, 3);
    // NULL in place of the id makes the database assign the next one.
    Database::Run("INSERT INTO gifts VALUES (NULL, ?, ?, ?, ?)",
                  {user, words[0], Command::Number(words[1]), words.size() > 2 ? words[2] : ""});
    return fmt::format("{} {} wait for {}", words[1], words[0], user);
});

const Command giftsCommand("gifts", "", "lists the gifts that wait", [](const Words&)
{
    std::string lines;
    for (const Row& row : Database::Run("SELECT count, item, user FROM gifts ORDER BY id"))
        lines += fmt::format("{}{} {} for {}", lines.empty() ? "" : "\n", row[0], row[1], row[2]);
    return lines.empty() ? "no gift waits" : lines;
});

}

}
