#pragma once

#include "engine/scene/Component.h"
#include "game/boosters/loading_tips/LoadingData.h"
#include "game/Prelude.h"

/// The loading screen with a tip. The tip is made for it and goes with it.
class NormalLoadingPageRoot final : public Component
{
    DESCRIBE(NormalLoadingPageRoot, Component, tutorialRoot, defaultTutorial)

public:
    void ActivateRandomTutorial() { ShowLoading(LoadingData::GetRandomType()); }
    void ActivateBoosterTutorialByLevel();
    void ShowLoading(LoadingData::LoadingImageType imageType);

private:
    Weak<Node> tutorialRoot, defaultTutorial, lastLoadedTutorial;
};
