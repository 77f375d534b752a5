/*
 * Makes a hidden badge from the first name answered; with no names, or with a badge already hung,
 * nothing changes.
 */
#include "game/flow/level_popups/HangingBadge.h"

#include "engine/scene/Template.h"
#include "game/Prelude.h"

REGISTER(HangingBadge)

void PopupBadge::HangIn(Node& popup)
{
    const std::vector<std::string> names = Badges.Answers();
    if (names.empty() || badge) return;
    const Ref<Node> hung = Template::Named(names[0])->Make(popup);
    hung->SetActive(false);
    badge = hung->Get<HangingBadge>();
}
