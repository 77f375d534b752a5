#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "game/ui/Popup.h"

class AnimationAwaiter;

struct StoryDialogData
{
    static constexpr std::array<std::string_view, 3> StoryDialogueContents{"It’s Cotton Candy Tornado!\nZaffle land is in danger!",
                                                                           "Yes! We need to save\nthe baby marshmallows!",
                                                                           "Let’s go!\nHeroes’ time!"};

    static std::string Line(size_t index); // in the player's language, where it has been translated
};

/// One who speaks, and his box.
class CharacterDialogAnimator : public Component
{
    DESCRIBE(CharacterDialogAnimator, Component, textBox, characterIcon, dialogText, isReverseX, descAnimDuration)

public:
    void Reset(); // out of sight
    Sequence& AnimateDialog(std::string dialogueContent);

private:
    Weak<Node> textBox;
    Weak<Opacity> characterIcon;
    Weak<Text> dialogText;
    bool isReverseX = false; // the box opens to the left
    float descAnimDuration = 0.5f;
};

/// How it all began: a scene that plays by itself, and then what the heroes say to it.
class ShowStoryPopup : public Popup<>
{
    DESCRIBE(ShowStoryPopup, BasePopupHandler, sortingGroup, animationAwaiter, dialogRoot, dialogAnimators, skipButtonRoot,
             continueButtonRoot, OnClickSkip)

public:
    void OnWillEnter() override;
    void OnWillLeave() override { skipToken.Cancel(); }
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override { return isAnimateEnd && BasePopupHandler::CanEscape(); }

    void OnClickSkip();

private:
    Task<> ShowAnimation();

    Weak<Engine::Canvas> sortingGroup; // the scene's
    Weak<AnimationAwaiter> animationAwaiter;
    Weak<Opacity> dialogRoot, skipButtonRoot;
    std::vector<Weak<CharacterDialogAnimator>> dialogAnimators;
    Weak<Node> continueButtonRoot;

    Cancellation skipToken;
    AnimationSlot dialogue;
    bool isAnimateEnd = false, isAnimateKilled = false;
};

/// A story before a level. No level has one: the heroes' story is read in the lobby.
struct StoryController
{
    static bool CanShow() { return false; }
    static Task<> ShowStoryPopupIfCan();
};
