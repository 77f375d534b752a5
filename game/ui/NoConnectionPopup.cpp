/*
 * Registers a popup that takes no parameter and gives no result.
 */
#include "game/ui/NoConnectionPopup.h"

REGISTER(NoConnectionPopup)
