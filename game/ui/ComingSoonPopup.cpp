/*
 * Registers a popup that adds no behaviour to the shared one.
 */
#include "game/ui/ComingSoonPopup.h"

REGISTER(ComingSoonPopup)
