/*
 * Checks the invented people and teams of the sandbox against rules the game relies on. Progress
 * is computed from a moment in time, so the first test compares one person at several moments; the
 * others compare people with the game's own profile resources and with the teams that list them.
 */
#include "sandbox/backend/people/People.h"
#include "game/levels/ThemeInfo.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "sandbox/WorldTime.h"
#include "tests/sandbox/SandboxTest.h"

using Custom::UserProfile::UserProfileHelper, Custom::UserProfile::UserProfileResourcesData;
using Sandbox::People, Sandbox::WorldTime;

class PeopleTest : public SandboxTest
{};

TEST_F(PeopleTest, ThreeDaysLaterEveryoneHasMovedOnAndNobodyBack)
{
    const Engine::DateTime now = WorldTime();
    for (const People::Person& person : People::All())
    {
        const int64_t cleared = person.Cleared(now);
        EXPECT_GT(person.Cleared(now.AddDays(3)), cleared) << person.name;
        EXPECT_LE(person.Cleared(now.AddDays(-500)), cleared) << person.name;
        int64_t before = cleared;
        // The exchange hands back the count of the hour before and stores this hour's, so each
        // hour is compared with its neighbour and not just with the start.
        for (int hour = 1; hour <= 48; ++hour)
            EXPECT_GE(person.Cleared(now.AddHours(hour)), std::exchange(before, person.Cleared(now.AddHours(hour))));
    }
}

TEST_F(PeopleTest, PicturesAreUnlockedAndNamesAreWhatAPlayerCanType)
{
    std::set<std::string> names, ids;
    for (const People::Person& person : People::All())
    {
        EXPECT_TRUE(names.insert(person.name).second && ids.insert(person.id).second) << person.name;
        // Taking the character as uint8_t keeps isalnum from getting a negative value, which it
        // does not allow.
        EXPECT_TRUE(std::ranges::all_of(person.name, [](uint8_t c) { return std::isalnum(c) || c == ' '; })) << person.name;
        std::map<std::string, int> common = person.CommonInt();
        ASSERT_TRUE(UserProfileResourcesData::Instance()->GetFrameResource(common.at(UserProfileHelper::UserProfileFrameKey)));
        const int picture = common.at(UserProfileHelper::UserProfileIconKey);
        // A negative picture has no icon resource to look up.
        if (picture < 0) continue;
        const auto* resource = UserProfileResourcesData::Instance()->GetIconResource(picture);
        ASSERT_TRUE(resource);
        EXPECT_LE(resource->UnlockLevel, person.Level(WorldTime())) << resource->Sprite;
    }
}

TEST_F(PeopleTest, EachLanguageHasTeamsThatANewcomerCanJoinAskOrNotEnter)
{
    int members = 0;
    std::set<Sandbox::Language> joinable, askable, full, choosy;
    for (const People::Team& team : People::Teams())
    {
        ASSERT_GE(team.members.size(), 8u) << team.name;
        members += int(team.members.size());
        for (int member : team.members)
        {
            // A member is an index into All, and the person found there must name the same team.
            EXPECT_EQ(People::All()[size_t(member)].team, team.number);
            EXPECT_GE(People::All()[size_t(member)].Level(WorldTime()), team.requiredLevel);
        }
        const bool isFull = team.members.size() == People::TeamCapacity;
        (isFull ? full : team.requiredLevel > 0 ? choosy : team.isPrivate ? askable : joinable).insert(team.language);
    }
    for (const auto& languages : {joinable, askable, full, choosy}) EXPECT_EQ(languages.size(), 4u);
    EXPECT_LT(members, 1100) << "some people have no team, and may ask for the player's";
}
