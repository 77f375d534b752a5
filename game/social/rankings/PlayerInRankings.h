#pragma once

#include "game/Prelude.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Custom
{

/// The player as the rankings show him, and his row there.
class PlayerInRankings final : public Q7NPlatform::Vudazadaz::IExternalFunctionsDelegate
{
public:
    bool IsReadyTeamAPI() const override;
    std::string MyTeamId() const override;
    std::string MyName() const override;
    std::optional<std::string> MyCountry() const override;

    /// For who has given no name yet: "User" and six digits, made once.
    static std::string TempMyName();

    [[clang::no_destroy]] static inline Event<> Changed; // his name, his team or what it is like

    /// Sends how far he has come. Without a network the next cleared level does it.
    static void UpdateData();
    static void CheckNeedMigration(); // for those who played before there were rankings
};

}
