/*
 * Fills what the rows of different lists have in common: ground, medal or number, look, name and
 * role tag. A tap on the look goes to the row's own handler, so it reaches WhenTapped as well.
 */
#include "game/lobby/rankings/RankedRow.h"

#include "engine/text/AsWritten.h"
#include "game/Prelude.h"

namespace Custom
{

REGISTER(JobPositionTag)
REGISTER(RankedRow)

/// His picture takes taps of its own.
void RankedRow::OnCreated() { look->OnClick.Add(*this, &RankedRow::OnClickRow); }

void RankedRow::Show(const Holder& holder)
{
    constexpr int medals = 3, firstMedalSprite = 7;
    const bool hasMedal = hasMedals && holder.place >= 1 && holder.place <= medals;
    dynamicResourceChanger.SetDynamicResources(holder.isMine);
    medal->SetActive(hasMedal);
    rank->GetNode().SetActive(!hasMedal);
    // Place 2 takes sprite 7 + 2 - 1 = 8. Without a medal, 1000 shows as it is, 1001 as 1000+, and
    // 0 as a dash.
    if (hasMedal) medal->Get<Text>()->SetText(fmt::format("<sprite={}>", firstMedalSprite + holder.place - 1));
    else if (holder.place > LastPlace) rank->SetText(fmt::format("{}+", LastPlace));
    else rank->SetText(holder.place < 1 ? "-" : std::to_string(holder.place));
    look->SetIcon(holder.profile);
    playerName->SetText(AsWritten(holder.name));
    // Comes before PlaceName, which depends on whether the tag has shown itself.
    if (role) role->Initialize(holder.role);
    PlaceName(role && role->GetNode().IsActiveSelf());
}

void RankedRow::PlaceName(bool hasSecondLine)
{
    Node& name = playerName->GetNode();
    name.SetAnchoredPosition({name.AnchoredPosition().x, hasSecondLine ? 22.f : 2.f, 0});
}

}
