/*
 * Declares the popup that presents a new episode with its name, number and picture, and holds back
 * its claim button at first.
 */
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
    // OnWillEnter starts it without awaiting it, so the card does not wait for its sound.
    Task<> PlaySfxAsync();

    Weak<Text> episodeName, episodeNumber;
    Weak<Image> episodeImage;
    Weak<Node> claimButton;
    int soundDelay = 400; // milliseconds
};
