// For a player who stays away: each visit to the lobby moves them all on.

#include "game/notifications/GamePushes.h"
#include "game/notifications/ShuffledPushBase.h"

namespace
{

/// The first two days.
class FirstInstallPush final : public ShuffledPushBase
{
    int PushReceiveHour() const override { return 17; }
    int PushReceiveMinute() const override { return 55; }
    std::vector<ShuffledPushInfo> Messages() const override
    {
        return {{1, PushMessageKey::InstallPush1, 7}, {2, PushMessageKey::InstallPush2, 7}};
    }
};

/// The rest of four weeks.
class ComeBackPush final : public ShuffledPushBase
{
    int PushReceiveHour() const override { return 18; }
    int PushReceiveMinute() const override { return 55; }
    std::vector<ShuffledPushInfo> Messages() const override
    {
        using enum PushMessageKey;
        return {{3, Comeback3, 3},   {4, Comeback4, 3},   {5, Comeback5, 3},   {6, Comeback6, 3},  {7, Comeback7, 1},
                {10, Comeback10, 1}, {14, Comeback14, 1}, {21, Comeback21, 1}, {28, Comeback28, 1}};
    }
};

const GamePushes::Entry<FirstInstallPush> callsBackSoon;
const GamePushes::Entry<ComeBackPush> callsBackLater;

}
