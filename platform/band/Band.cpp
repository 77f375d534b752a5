/*
 * Gathers what the servers are told of the player: the session gives his id and key, the store his
 * name, the native layer his locale, and the members of Band the rest.
 */
#include "platform/band/Band.h"

#include "engine/store/Store.h"
#include "platform/account/TalvorHelper.h"
#include "platform/core/native/NativeInterface.h"

namespace Q7NPlatform::Band
{

using Talvor::TalvorHelper;

bool Band::IsReady() { return TalvorHelper::IsReady(); }
std::string Band::SessionKey() { return TalvorHelper::SessionKey(); }
std::string Band::MyUserId() { return TalvorHelper::UserId(); }
std::string Band::MyUserName() { return Engine::Store::Main().GetString(UserNameKey); }
void Band::SetMyUserName(std::string_view name) { Engine::Store::Main().SetString(UserNameKey, name); }
std::string Band::CurrentLocale() const { return Vorteq::NativeInterface::GetCurrentLocaleID(); }

User Band::GetUserData() const
{
    // Level and locale come through virtual methods, so what a game overrides there reaches the
    // servers too.
    return {.Name = MyUserName(),
            .UId = MyUserId(),
            .TeamId = MyTeamId,
            .Rank = Rank,
            .Level = CurrentLevel(),
            .Crown = Crown,
            .HelpCount = HelpCount,
            .Locale = CurrentLocale()};
}

FreeData Band::GetTeamMemberMetaData(int helpCount) const
{
    // Numbers travel as text: a helpCount of 3 becomes "3". An override can add its entries to
    // this result.
    FreeData data;
    data["helpCount"] = std::to_string(helpCount);
    return data;
}

FreeData Band::GetTeamMetaData(int badgeIndex) const
{
    FreeData data;
    data["badgeIndex"] = std::to_string(badgeIndex);
    return data;
}

}
