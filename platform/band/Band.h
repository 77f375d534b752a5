#pragma once

#include "platform/backend/ServiceConfig.h"
#include "platform/band/Records.h"

namespace Q7NPlatform::Band
{

inline constexpr Q7KXConfig::ServiceConfig BandConfig{Q7KXConfig::ConfigKey::Band, 3};

/// How a game adapts the teams, and what the player is in them. Only his name outlives the run; all else comes from the team server.
/// The chat recognises its notices by their wording, so each kind keeps one.
class Band : public Engine::Object
{
public:
    static constexpr const char* UserNameKey = "Q7NBand_UserName_Key";

    int Level = 0, Crown = 0, HelpCount = 0;
    std::string MyTeamId, MyTeamName; // empty without a team
    MemberRank Rank = MemberRank::None;

    // What the servers are told of the player, and where they are.
    static std::string TeamServerURL() { return BandConfig.Values().bandUrl; }
    static std::string ChatServerURL() { return BandConfig.Values().chatUrl; }
    static bool IsReady(); // there is a session
    static std::string SessionKey();
    static std::string MyUserId();
    static std::string MyUserName();
    static void SetMyUserName(std::string_view name);
    User GetUserData() const;

    virtual std::string CurrentLocale() const; // the country of lists and of new teams
    virtual int CurrentLevel() const { return Level; } // what teams look at that ask for one; Level is as old as the last answer
    virtual bool IsOpen() const { return false; }
    virtual bool EnableHeartSystem() const { return true; }

    // The screens ask before they begin; what is returned says why not. Empty: go on.
    virtual std::string BeforeRequestHeart() { return ""; }
    virtual std::string BeforeCreateMyTeam() { return ""; }

    // What goes along with a success: the price, the life in the box.
    virtual void AfterRequestHeart() {}
    virtual void AfterCreateMyTeam(const Team& team) {}
    /// Once for each life; it is on the disk when the server hears that it was taken. False when there is no room: it comes again.
    virtual bool AfterReceiveHeart(const Heart& heart) { return true; }
    virtual void AfterSendHeart() {}

    virtual std::string GetTeamCreatePriceText() const { return "Create <sprite=0>50"; }
    virtual std::string GetUnlockText() const { return "Pass <color=yellow>Level 23</color> to unlock"; }
    virtual std::string GetTeamBadgeSpriteKey(int badgeIndex) const { return fmt::format("img_teamBadge_{:02}", badgeIndex + 1); }

    virtual std::string GetMemberJoinedSystemMessage(std::string_view user) const { return fmt::format("{} joined the team!", user); }
    virtual std::string GetMemberLeftSystemMessage(std::string_view user) const { return fmt::format("{} has left the team!", user); }
    virtual std::string GetTeamLeaderLeftSystemMessage() const { return "Team leader left the team!"; }
    virtual std::string GetUserBecomeNewLeaderSystemMessage(std::string_view user) const
    {
        return fmt::format("{} became a team leader!", user);
    }
    virtual std::string GetJoinRequestSystemMessage(std::string_view user) const { return fmt::format("{} wants to join the team!", user); }
    virtual std::string GetHeartRequestSystemMessage(std::string_view user) const { return fmt::format("{} asking for lives!", user); }
    virtual std::string GetMemberAcceptedSystemMessage(std::string_view user, std::string_view by) const
    {
        return fmt::format("{} was accepted to the team by {}!", user, by);
    }
    virtual std::string GetMemberKickedOutSystemMessage(std::string_view user, std::string_view by) const
    {
        return fmt::format("{} has been kicked out by {}!", user, by);
    }

    // More entries travel with these.
    virtual FreeData GetTeamMemberMetaData(int helpCount) const;
    virtual FreeData GetTeamMetaData(int badgeIndex) const;

    virtual Engine::TimeSpan TeamListCachingTimeSpan() const { return Engine::TimeSpan::FromSeconds(5); }
    virtual Engine::TimeSpan TeamInfoCachingTimeSpan() const { return Engine::TimeSpan::FromSeconds(1); }
};

}
