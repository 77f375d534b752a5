/*
 * Turns server replies, written as JSON text, into the state and progress of the team event and
 * checks the result. ReadState and ReadProgress each parse the text and hand it to the converter,
 * without a server or a fixture. The progress tests share one long reply, from which Reply makes
 * variants that differ in a single place.
 */
#include "platform/core/json/JsonConverter.h"
#include "platform/team_events/Q7NBandChestDataConverter.h"
#include "tests/Ground.h"

using namespace Q7NPlatform::BandChest;
using Server::Q7NBandChestDataConverter;

namespace
{

BandChestState ReadState(std::string_view json)
{
    return Q7NBandChestDataConverter::ConvertGetOngoingResponseToBandChestState(
        Q7NPlatform::Q7KXConfig::JsonConverter::Read<Server::GetOngoingResponse>(json));
}

// Lets failures of the parser and the converter through alike; the last test relies on that.
BandChestProgress ReadProgress(const std::string& json)
{
    return Q7NBandChestDataConverter::ConvertClickBadgeResponseToBandChestProgress(
        Q7NPlatform::Q7KXConfig::JsonConverter::Read<Server::ClickBadgeResponse>(json));
}

// The list arrives as late, other, early. The battle entry is dropped and the rest sorted by
// creation time, although the chest event itself is null.
TEST(TeamEventReplies, WhatWasLeftBehindComesOldestFirstAlsoWithoutAnEvent)
{
    const BandChestState state = ReadState(R"({"result": "success", "events": {"chest": null, "battle": {"type": "x"}}, "unrewarded": [
        {"eventId": "late", "teamId": "t", "eventType": "chest", "createdAt": "2026-03-02T00:00:00Z"},
        {"eventId": "other", "teamId": "t", "eventType": "battle", "createdAt": "2026-02-01T00:00:00Z"},
        {"eventId": "early", "teamId": "t", "eventType": "chest", "createdAt": "2026-03-01T00:00:00Z"}]})");
    EXPECT_FALSE(state.HasData());
    ASSERT_EQ(state.NotTakenReward.size(), 2u);
    EXPECT_EQ(state.NotTakenReward[0].EventId, "early");
}

/// The player has left "old", where he took the same jar of another tier, and is in "new".
constexpr const char* reply = R"({"result": "success",
    "team": {"teamId": "new", "name": "Owls", "point": 120, "metaData": {"badgeIndex": " 7 "},
             "rewardInfo": {"2": {"b": {"item": "coin:100|heart:1", "goal": 100, "opened": true}, "a": {"item": "coin:50", "goal": 50, "opened": true}},
                            "1": {"a": {"item": "coin:5", "goal": 200, "opened": false}}},
             "contributionRewardInfo": {"1": {"item": "coin:300"}}},
    "members": [{"userId": "x", "name": "X", "point": 3, "pointUpdatedAt": "2026-03-02T00:00:00Z"},
                {"userId": "y", "name": "Y", "point": 3, "pointUpdatedAt": "2026-03-01T00:00:00Z"},
                {"userId": "z", "name": "Z", "point": 9, "pointUpdatedAt": "2026-03-03T00:00:00Z"}],
    "myrewardInfo": {"new": {"2": {"b": {"item": "coin:100", "rewarded": true}}}, "old": {"1": {"a": {"item": "coin:5", "rewarded": OLD}}}},
    "myContributionRewardInfo": {"3": {"item": "coin:100", "rewarded": false}}})";

// The placeholder is filled in first, so that the text to replace may include the "false" put
// there. The text has to occur in the reply, and only its first occurrence is changed.
std::string Reply(std::string_view text, std::string_view instead)
{
    std::string json = reply;
    json.replace(json.find("OLD"), 3, "false");
    return json.replace(json.find(text), text.size(), instead);
}

TEST(TeamEventReplies, ClaimsBelongToTheJarOfTheirTeamTierAndKey)
{
    const BandChestProgress progress = ReadProgress(Reply("Owls", "Night Owls"));
    // The badge index is sent as " 7 ", a text with blanks around it, and must still be read as a
    // number.
    EXPECT_EQ(std::tuple(progress.Tier, progress.BadgeIndex, progress.LargestGoalCount()), std::tuple(2, 7, 200));
    ASSERT_EQ(progress.PublicRewards.size(), 3u);
    // The jars are expected by goal, 50, 100 and 200, though the reply has "b" ahead of "a".
    EXPECT_EQ(progress.PublicRewards[0].GoalCount, 50);
    // This jar is opened and has no claim under team "new", tier 2, key "a"; the entry for "a" in
    // the old team belongs to tier 1.
    EXPECT_TRUE(progress.PublicRewards[0].CanClaim());
    EXPECT_TRUE(progress.PublicRewards[1].DidClaim);
    EXPECT_FALSE(progress.PublicRewards[2].DidClaim);
    EXPECT_EQ(progress.PublicRewards[1].Prizes.size(), 2u);
    EXPECT_EQ(progress.MyPrivateReward->Ranking, 3);
    EXPECT_TRUE(progress.CanContribute && progress.CanAccessPublicReward && progress.CanAccessPrivateReward);
    // After Z with 9 points come X and Y with 3 each; Y reached them a day earlier and so stands
    // ahead.
    EXPECT_EQ(progress.MembersByPoints()[1].UserId, "y") << "he had them first";
    // Four closing braces follow only the claim in the old team; the unopened jar has three, so
    // the replacement hits the right "false".
    EXPECT_FALSE(ReadProgress(Reply("false}}}}", "true}}}}")).CanAccessPublicReward) << "he has had his jars in another team";
}

TEST(TeamEventReplies, NothingIsOfferedFromAReplyThatCannotBeRead)
{
    // A prize with nothing after the bar, a badge index under another key, and an empty team id.
    // Each text must really occur in the reply, because a failed search would make the replacement
    // throw as well.
    for (const auto& [text, instead] :
         {std::pair("coin:100|heart:1", "coin:100|"), std::pair("badgeIndex", "badge"), std::pair("\"new\"", "\"\"")})
        EXPECT_ANY_THROW(ReadProgress(Reply(text, instead))) << instead;
}

}
