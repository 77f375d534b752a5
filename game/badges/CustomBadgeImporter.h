#pragma once

#include "engine/scene/Component.h"
#include "game/badges/BadgeMediator.h"
#include "game/Prelude.h"

/// Tells the Badge beside it which of the game's places it shows. The template "NewsMark" has both.
class CustomBadgeImporter final : public Component
{
    DESCRIBE(CustomBadgeImporter, Component, type, size, listenTypes, isShownCount)

protected:
    void OnStarted() override;

private:
    std::string type, size; // names of BadgeTypeImpl and BadgeSizeImpl
    std::vector<BadgeMediator::BadgeType> listenTypes;
    bool isShownCount = false;
};
