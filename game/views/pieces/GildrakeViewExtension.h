#pragma once

#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/views/pieces/CustomEntityView.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

/// Pieces that count for the character at the side of the board fly to his gauge.
struct GildrakeViewExtension : GildrakeCustomExtension
{
    static bool CanShowCharacterBoosterGain(Ptr<PlayGameView> view, const Entity& entity);

    /// For a piece that is destroyed here and now: its copy takes off after a delay, and this ends when it is in the air.
    static Task<> AnimateCharacterBooster(Ptr<IGameView> view, Ref<Entity> entity, Ref<Node> from, int msDelay);

    /// The flight itself.
    static Task<> AnimateGainCharacterBooster(Ref<IPlayGameController> controller, Ref<Entity> entity, Ref<Node> from);
};

}
