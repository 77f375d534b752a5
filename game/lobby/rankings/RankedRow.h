#pragma once

#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "game/lobby/rankings/JobPositionTag.h"
#include "game/ui/themes/DynamicResourceChanger.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// Somebody's place in a list: a medal or a number, his picture, his name, and the tag of his role in a team. The player's own has a
/// golden ground. A list's row derives from this, and its template uses "RankedRow" and names these fields again:
///
///     <node name="ChestRow" use="RankedRow">
///       <ChestRow rank="Rank" medal="Medal" look="Look" playerName="Name" stars="Stars/Text">
///         <dynamicResourceChanger>
///           <changeSpriteInfos targetImage="Ground" spriteOnNormal="Card" spriteOnMyInfo="CardGold"/>
///         </dynamicResourceChanger>
///       </ChestRow>
class RankedRow : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(RankedRow, Q7NModule::VQPool::Recycler, dynamicResourceChanger, rank, medal, look, playerName, role, hasMedals, OnClickRow)

public:
    static constexpr Vector2 Size{672, 112};

    struct Holder
    {
        int place = 0; // from 1; 0 for who has none
        bool isMine = false;
        std::string name = {}; // as he wrote it
        std::optional<UserProfile::UserProfileInfo> profile = {};
        Q7NPlatform::Band::MemberRank role = Q7NPlatform::Band::MemberRank::None;
    };
    static constexpr int LastPlace = 1000; // what comes after that shows as "1000+"

    void Show(const Holder& holder);

    std::function<void()> WhenTapped;
    void OnClickRow()
    {
        if (WhenTapped) WhenTapped();
    }

protected:
    void OnCreated() override;
    void PlaceName(bool hasSecondLine); // in the row's middle, or above that line

    Weak<UserProfile::UserProfileIconView> look;
    Weak<Text> playerName;

private:
    DynamicResourceChanger dynamicResourceChanger;
    Weak<Node> medal;
    Weak<Text> rank;
    Weak<JobPositionTag> role; // only in lists of members
    bool hasMedals = true; // else the first three have numbers like all others
};

}
