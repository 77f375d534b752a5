/*
 * Registers the popup; all that it does stands in its header.
 */
#include "game/lobby/teams/HeartApologizePopup.h"

REGISTER(HeartApologizePopup)
