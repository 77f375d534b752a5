/*
 * Shows a count on a badge, which stays blank without one.
 */
#include "game/ui/CountBadge.h"

REGISTER(CountBadge)

void CountBadge::Show(int count, bool isThere)
{
    GetNode().SetActive(isThere || count > 0);
    number->SetText(count > 0 ? std::to_string(count) : "");
}
