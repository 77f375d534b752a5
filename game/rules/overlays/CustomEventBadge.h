#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/Covers.h"

namespace Custom
{

/// What an event pins on pieces while a level is played.
class CustomEventBadge : public Attachment
{
    ENTITY(CustomEventBadge)

public:
    int EventId() const { return 0; }
};

}
