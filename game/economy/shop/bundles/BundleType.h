#pragma once

#include "engine/core/Describe.h"

/// Both the numbers and the names are stored.
NAMED_ENUM(BundleType, None, Beginner, HardLevel, Rescue, Halloween, Weekend, SeasonPass, SuperHardLevel, Christmas, Heart, Hammer, Bomb,
           Lucky, Limited, Anniversary,
           Christmas2023, // the tickets at Christmas, of whatever year
           SantaGift, ValentineBundle, ValentineTicketBundle, CupidSecret)
