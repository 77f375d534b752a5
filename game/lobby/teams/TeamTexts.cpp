/*
 * Gives the team screens their localized texts and translates the chat's stored English notices. A
 * notice is recognised by its fixed phrase; the names around the phrase are cut out and put into
 * the localized sentence. Text that fits no known notice is passed on as it was written.
 */
#include "game/lobby/teams/TeamTexts.h"

#include "engine/text/AsWritten.h"
#include "game/Prelude.h"

using namespace Custom;

namespace
{

// The key "pending" is looked up as "Custom_Team_pending".
std::string TeamText(std::string_view key) { return Localized(fmt::format("Custom_Team_{}", key)); }

/// "Ann", middle, "Bob", end; or without a second name "Ann", end. A notice that is missing here stays English.
struct TeamNotice
{
    std::string_view middle, end, key;
};
// The order counts: the first entry that fits decides the sentence. The phrases must match the
// stored English letter for letter, spaces included.
constexpr TeamNotice teamNotices[] = {{" was accepted to the team by ", "!", "TEAM_NOTICE_ACCEPTED"},
                                      {" has been kicked out by ", "!", "TEAM_NOTICE_KICKED"},
                                      {"", " has joined the team!", "TEAM_NOTICE_JOINED"},
                                      {"", " wants to join the team!", "TEAM_NOTICE_ASKS_TO_JOIN"},
                                      {"", " asking for lives!", "TEAM_NOTICE_ASKS_FOR_LIVES"},
                                      {"", " has left the team!", "TEAM_NOTICE_LEFT"},
                                      {"", " became a team leader!", "TEAM_NOTICE_NEW_LEADER"}};

}

std::string TeamTexts::TranslateSystemMessage(const std::string& stored)
{
    for (const auto& [middle, end, key] : teamNotices)
    {
        // The search starts at 1, so at least one character of a name must stand before the
        // phrase.
        const size_t first = stored.find(middle.empty() ? end : middle, 1);
        if (first == stored.npos) continue;
        // In "Ann has been kicked out by Bob!" the middle is found at 3 and is 24 long, so the
        // second name starts at 27 and the "!" is found at 30: three characters, "Bob".
        const size_t second = first + middle.size(), last = stored.find(end, second + 1);
        if (middle.empty()) return Localized(key, AsWritten(stored.substr(0, first)));
        // Without the closing text this entry does not fit, and the search goes on with the next.
        if (last != stored.npos) return Localized(key, AsWritten(stored.substr(0, first)), AsWritten(stored.substr(second, last - second)));
    }
    // This notice holds no name, so it is compared as a whole.
    return stored == "Team leader left the team!" ? Localized("TEAM_NOTICE_LEADER_LEFT") : AsWritten(stored);
}

std::string TeamTexts::Pending() { return TeamText("pending"); }
std::string TeamTexts::AlreadyJoinedTeam() { return TeamText("already_joined_team"); }
std::string TeamTexts::LevelNotEnough() { return TeamText("level_not_enough"); }
std::string TeamTexts::TeamIsFull() { return TeamText("team_is_full"); }
std::string TeamTexts::NetworkIsUnstable() { return TeamText("network_is_unstable"); }
std::string TeamTexts::InappropriateMessage() { return TeamText("inappropriate_message"); }
std::string TeamTexts::NeedWaitToRequestHeart() { return TeamText("need_wait_to_request_heart"); }
std::string TeamTexts::AlreadyHaveManyHeart() { return TeamText("already_have_many_heart"); }
std::string TeamTexts::AlreadyHelped() { return TeamText("already_helped"); }
std::string TeamTexts::KickedMemberId() { return TeamText("kicked_member_id"); }
std::string TeamTexts::InvalidName() { return TeamText("invalid_name"); }
std::string TeamTexts::InvalidDescription() { return TeamText("invalid_description"); }
std::string TeamTexts::NameTooShort() { return TeamText("name_too_short"); }
// The limit goes into the sentence as an argument, which TeamText has no way to pass.
std::string TeamTexts::ChatMessageTooLong(int most) { return Localized("Custom_Team_chat_message_too_long", most); }
std::string TeamTexts::NotSupportCharacter() { return TeamText("not_support_character"); }
