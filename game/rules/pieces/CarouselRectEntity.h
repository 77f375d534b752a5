/*
 * Hands the index of the turn-change rectangle kind to KindToCome and carries its rectangle
 * parameter as a public field.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"
#include "match3/model/parameters/RectParameters.h"

namespace Custom
{

class CarouselRectEntity : public KindToCome
{
    ENTITY(CarouselRectEntity)

public:
    CarouselRectEntity() : KindToCome(EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE) {}
    TurnChangeHitAvailableTypeRectParameter parameter;
};

}
