#pragma once

#include "game/boosters/selector/CharacterUnlockTutorial.h"
#include "game/levels/PlayPageParam.h"
#include "game/ui/bubbles/MessageBubble.h"

/// The carousel in which the player chooses who comes along (template CharacterSelector). Its popup calls Initialize each time that it
/// opens, and Reset when it leaves. Each choice goes to CharacterBoosterHelper at once.
class CharacterBoosterSelector : public Component
{
    DESCRIBE(CharacterBoosterSelector, Component, left, center, right, standBy, arrows, characterWindows, levelText, lockedMessageBubble,
             tutorial, OnClickCharacterWindow)

public:
    enum class DirectionInput { Instant, Left, Right }; // the way that it turns

    /// By their places in the carousel. They are unlocked in this order.
    static inline const std::array BoosterIndexes{CharacterIndex(0), CharacterIndex(2), CharacterIndex(1), CharacterIndex(3),
                                                  CharacterIndex(4)};

    void Initialize(int levelIndex, Custom::LevelPlayMode mode, std::function<void()> onSelect);
    void Reset();

    /// The level on the map by which they are locked and available, also where another kind of level is played.
    int CheckLevel() const;

    int SelectedIndex() const { return selectedIndex; } // the place
    CharacterIndex SelectedBooster() const { return BoosterIndexes.at(size_t(selectedIndex)); }

    void SelectPrev();
    void SelectNext();
    void SelectThis(); // one who is locked says when he comes
    void OnClickCharacterWindow(int index);
    bool TrySelectBooster(int selected, DirectionInput input);
    void SelectByIndex(int selected, DirectionInput input);

    // While a finger drags; scrollDist is a share of the way.
    void OnDragStart();
    void ScrollToOrigin(float scrollDist) { ScrollTo(0, scrollDist); }
    void ScrollToLeft(float scrollDist) { ScrollTo(-1, scrollDist); }
    void ScrollToRight(float scrollDist) { ScrollTo(1, scrollDist); }

    void ShowTutorial(CharacterIndex unlocked);
    void EndTutorialForce();
    bool IsTutorialOn() const { return tutorial && tutorial->GetNode().IsActiveSelf(); }

    static std::string WhyUnavailable(CharacterIndex character); // for the player, about one who is unlocked
    static void PlaySwipeSound();

protected:
    void OnDestroyed() override { Reset(); }

private:
    bool IsUnlocked(int place) const { return place < unlockedCount; }
    int GetPrevIndex(int place) const { return unlockedCount == 0 ? -1 : place > 0 ? place - 1 : unlockedCount - 1; }
    int GetNextIndex(int place) const { return unlockedCount == 0 ? -1 : place + 1 < unlockedCount ? place + 1 : 0; }
    MarshSelector& Marsh(int place) const { return *selectors.at(size_t(place)); }
    bool CheckSelectedIsUnlocked(std::string_view operation) const;

    int FirstChoice(CharacterIndex recommended) const;
    void ShowSelectUI(int prevIndex, int thisIndex, DirectionInput input);
    void ScrollTo(int dir, float scrollDist);
    void ExplainLock(int place);

    Weak<Node> left, center, right, standBy;
    std::vector<Weak<Node>> arrows; // for who has a choice
    std::vector<Weak<CharacterWindowView>> characterWindows; // by place
    Weak<Text> levelText;
    Weak<MessageBubble::MessageBubble> lockedMessageBubble;
    Weak<CharacterUnlockTutorial> tutorial;

    std::vector<Weak<MarshSelector>> selectors; // by place
    int unlockedCount = 0, selectedIndex = 0, levelIndex = 0;
    Custom::LevelPlayMode mode{};
    std::function<void()> onSelect;
    Weak<ToastMessageAnim> toastMessage;
};
