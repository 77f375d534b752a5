/*
 * Asks LevelLife anew whenever it is enabled, so a reopened popup shows the loss that holds then.
 */
#include "game/flow/level_popups/widgets/LossNotice.h"

#include "game/levels/LevelLife.h"

REGISTER(LossNotice)

void LossNotice::OnEnabled()
{
    const Custom::LevelLife::Loss loss = Custom::LevelLife::Shown();
    picture->SetSprite(loss.picture);
    if (words) words->SetKey(std::string(loss.words));
}
