#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomEventBadge : public KindToCome
{
    ENTITY(CustomEventBadge)

public:
    CustomEventBadge() : KindToCome(EntityIndex::ATTACHMENT, 0, 0, Layer::ATTACHMENT) {}
};

}
