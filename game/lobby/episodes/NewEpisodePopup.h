#pragma once

#include "engine/drawing/Image.h"
#include "game/ui/Popup.h"

/// A postcard from the place that the player has reached.
class NewEpisodePopup : public Popup<>
{
    DESCRIBE(NewEpisodePopup, BasePopupHandler, episodeName, episodeNumber, episodeImage, claimButton, soundDelay)

public:
    void OnWillEnter() override;
    bool UseBlocker() const override { return false; }
    bool AutoSetSortingOrder() const override { return false; }

private:
    Engine::Task<> PlaySfxAsync();

    Engine::Weak<Engine::Text> episodeName, episodeNumber;
    Engine::Weak<Engine::Image> episodeImage;
    Engine::Weak<Engine::Node> claimButton;
    int soundDelay = 400; // milliseconds
};
