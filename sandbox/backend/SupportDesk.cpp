/*
 * Keeps the help desk's conversations in one table, where from_player tells the two sides apart
 * and rowid gives the order. The game writes, reads and counts by device, while the two commands
 * list everything and add replies. A reply enters as unread and stays so until Read has fetched
 * the conversation.
 */
#include "sandbox/backend/SupportDesk.h"

#include "foundation/localization/LocalizationHelper.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

// The comma expression turns the call into an initializer, so the table is registered during
// static initialization.
const bool hasSupportTable =
    (Database::AddTables("CREATE TABLE IF NOT EXISTS support (device TEXT, from_player INTEGER, text TEXT, metadata TEXT, unread INTEGER)"),
     true);

void AnswerFromSupport(const std::string& device, const std::string& text)
{
    Database::Run("INSERT INTO support VALUES (?, 0, ?, '', 1)", {device, text});
}

const Command supportCommand("support", "", "lists the conversations of the help desk", [](const Words&)
{
    std::string text;
    for (const Row& row : Database::Run("SELECT from_player, text, metadata FROM support ORDER BY device, rowid"))
        text += row[0] == "1" ? fmt::format("player:  {}\n         {}\n", row[1], row[2]) : fmt::format("support: {}\n", row[1]);
    return text.empty() ? "nobody has written" : text;
});

const Command answerCommand("answer", "TEXT", "answers the player who wrote to the help desk last", [](const Words& words)
{
    // Only the player's rows count here, so a reply, though newer, does not change who is answered
    // next.
    const std::optional<std::string> device = Database::Find("SELECT device FROM support WHERE from_player ORDER BY rowid DESC");
    if (!device) throw std::invalid_argument("nobody has written");
    AnswerFromSupport(*device, words[0]);
    Settings::Set("support-answer", words[0]); // a running game gets it as a push message
    return "answered";
});

}

void SupportDesk::Write(const std::string& device, const std::string& text, const std::string& metadata)
{
    // Must be asked before the insert, which would otherwise make every device look known, and
    // nobody would be thanked.
    const bool isFirst = !Database::Find("SELECT 1 FROM support WHERE device = ?", {device});
    Database::Run("INSERT INTO support VALUES (?, 1, ?, ?, 0)", {device, text, metadata});
    if (isFirst) AnswerFromSupport(device, Localized("HELP_THANKS"));
}

std::vector<SupportDesk::Message> SupportDesk::Read(const std::string& device)
{
    std::vector<Message> messages;
    for (const Row& row : Database::Run("SELECT from_player, text FROM support WHERE device = ? ORDER BY rowid", {device}))
        messages.push_back({row[0] == "1", row[1]});
    Database::Run("UPDATE support SET unread = 0 WHERE device = ? AND unread", {device});
    return messages;
}

int SupportDesk::UnreadCount(const std::string& device)
{
    // The player's own rows are stored with unread 0, so this counts replies alone.
    return int(Database::Run("SELECT 1 FROM support WHERE device = ? AND unread", {device}).size());
}

}
