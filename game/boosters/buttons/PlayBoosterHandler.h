#pragma once

#include "game/boosters/buttons/BoosterHandler.h"
#include "match3/view/PlayGameView.h"

/// A level that can do with a hammer now.
class IHintsAtHammer
{
public:
    virtual bool CanShowHammerHint() = 0;

protected:
    ~IHintsAtHammer() = default;
};

/// A button of the bar below the board. A tap chooses its booster for the next touch on the board, a second one lets go of it.
class PlayBoosterHandler : public BoosterHandler
{
    DESCRIBE(PlayBoosterHandler, BoosterHandler, lockedImage, lockedBoosterSprite, normalBoosterSprite, lockedText, SetSelectAnimation)

public:
    bool IsBoosterInteractable() const override; // only while the board waits for the player
    void OnClickBooster() override;
    void ActivateAroundParticle(bool setActive) override { SetActiveSelectRoot(setActive); }

    /// The frame stays as long as the booster is chosen, or free.
    void SetActiveSelectRoot(bool isActive);
    void SetSelectAnimation(bool value) { selectedRoot->SetActive(value); }

    void UseBooster(); // pays for it
    /// Ends at the moment of the hit; the animation plays on.
    Task<> PlayBoosterAnimation(Gildrake::View::PlayGameView& view, std::vector<Gildrake::Tile*> tiles);

protected:
    void OnUpdate() override;
    void UpdateBoosterStatus() override;
    void UpdateBoosterSelection() override;
    void Select() override;

private:
    Weak<Node> lockedImage;
    Ref<Sprite> lockedBoosterSprite, normalBoosterSprite;
    Weak<Text> lockedText;

    static inline bool isBoosterAnimating = false;
};
