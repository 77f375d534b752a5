/*
 * Runs a ring of characters: a choice moves the marshes between the anchors, updates the windows,
 * and is stored through CharacterBoosterHelper. Initialize has to come first, because it fills
 * selectors, which the moves index by place. Swipes and window clicks reach SelectByIndex through
 * TrySelectBooster, while Initialize calls it directly. unlockedCount divides the places: those
 * below it are unlocked and form the ring, the rest are locked.
 */
#include "game/boosters/selector/CharacterBoosterSelector.h"

#include "foundation/utility/StringExtension.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"
#include "game/data/SimpleSound.h"
#include "game/levels/LevelKind.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::VQPool::Pool;

REGISTER(CharacterBoosterSelector)

/// Beyond the last place for who is no character.
static int PlaceOf(CharacterIndex character)
{
    const auto& order = CharacterBoosterSelector::BoosterIndexes;
    // CharacterIndex(1), for example, stands at place 2. An unknown one gives 5, which IsUnlocked
    // rejects because unlockedCount is at most 5.
    return int(std::ranges::find(order, character) - order.begin());
}

void CharacterBoosterSelector::PlaySwipeSound() { SimpleSound::Play("Ready_swipe"); }

// ---- opening and leaving

int CharacterBoosterSelector::CheckLevel() const
{
    // Off the map, the level's own number says nothing about progress there, so the next uncleared
    // one is used: with 40 as the highest cleared, 41.
    return LevelKind::Of(mode).isOfTheMap ? levelIndex : PlayerInfo::HighestClearedLevelIndex() + 1;
}

void CharacterBoosterSelector::Initialize(int level, LevelPlayMode playMode, std::function<void()> callback)
{
    // Needed first because selectors is filled by appending: marshes left from an earlier opening
    // would keep places 0 to 4.
    Reset();
    levelIndex = level;
    mode = playMode;
    // Set before the first selection, so the callback already runs once during Initialize.
    onSelect = std::move(callback);
    const auto isUnlocked = [this](CharacterIndex character) { return CharacterBoosterHelper::IsUnlock(character, CheckLevel()); };
    // A count is enough because BoosterIndexes follows the order of unlocking: 3 means that places
    // 0, 1 and 2 are open. FirstChoice and the selection below rely on it.
    unlockedCount = int(std::ranges::count_if(BoosterIndexes, isUnlocked));
    for (const Weak<Node>& arrow : arrows) arrow->SetActive(unlockedCount > 1);
    const CharacterIndex recommended = CharacterBoosterHelper::GetRecommendIndex(levelIndex, mode);
    const int firstChoice = FirstChoice(recommended);
    Q7NLogger::Log("Initialize Selector {0}", firstChoice);

    // Locked characters get a marsh too, which keeps the index in selectors equal to the place.
    // They wait at standBy until a selection moves them.
    for (const CharacterIndex character : BoosterIndexes)
    {
        const Ptr<MarshSelector> marsh =
            Pool::GetItem<MarshSelector>(CharacterBoosterTypeConvertExtension::GetTemplateName("MarshSelector", character));
        marsh->Initialize(character, CheckLevel());
        marsh->MoveTo(*standBy, true);
        selectors.emplace_back(marsh);
    }
    for (const Weak<CharacterWindowView>& window : characterWindows)
    {
        const CharacterIndex character = window->BoosterIndex();
        window->Initialize({.isRecommended = character == recommended,
                            .isLocked = !isUnlocked(character),
                            .isUnavailable = !CharacterBoosterHelper::IsPlayable(character, CheckLevel())});
    }

    // The - 1 matches the + 1 in ExplainLock: with an unlock level of 24, the character is new at
    // level 25.
    const auto newcomer = LevelKind::Of(mode).isOfTheMap ? CharacterBoosterHelper::IsPlayerOnUnlockLevel(levelIndex - 1) : std::nullopt;
    // A newcomer normally takes precedence over the recommended one, but Rainbow gets neither that
    // nor the tutorial here.
    if (!newcomer || newcomer == CustomCharacterBoosterIndex::Rainbow) return SelectByIndex(firstChoice, DirectionInput::Instant);
    SelectByIndex(PlaceOf(*newcomer), DirectionInput::Instant);
    // Comes after the selection, so that the marsh to be shown off is already in the center.
    if (tutorial && !CharacterBoosterHelper::HaveEverSeenUnlockTutorial(*newcomer)) ShowTutorial(*newcomer);
}

/// The recommended one; if he is still locked, who came along last time; or else the first.
int CharacterBoosterSelector::FirstChoice(CharacterIndex recommended) const
{
    // A recommendation that is not in the carousel has place 5 and falls through like a locked
    // one.
    if (IsUnlocked(PlaceOf(recommended))) return PlaceOf(recommended);
    const CharacterIndex last = CharacterBoosterHelper::SelectedBoosterIndex();
    // Place 0 is returned even when nobody is unlocked; ShowSelectUI handles that case separately.
    return IsUnlocked(PlaceOf(last)) && CharacterBoosterHelper::IsPlayable(last, CheckLevel()) ? PlaceOf(last) : 0;
}

void CharacterBoosterSelector::Reset()
{
    // The tutorial still refers to a marsh and calls OnEndTutorial on it, so it must end before
    // the marshes go back to the pool.
    EndTutorialForce();
    // Emptying selectors first makes a repeated Reset harmless, as when the popup has left and
    // OnDestroyed follows. Nodes already being destroyed are kept out of the pool.
    for (const Weak<MarshSelector>& marsh : std::exchange(selectors, {}))
        if (marsh && !marsh->GetNode().IsBeingDestroyed()) Pool::AbandonImmediate(marsh->GetNode());
}

// ---- choosing

void CharacterBoosterSelector::SelectByIndex(int selected, DirectionInput input)
{
    const CharacterIndex character = BoosterIndexes.at(size_t(selected));
    Q7NLogger::Log("Select {0}, {1}", selected, CharacterBoosterTypeConvertExtension::GetCharacterName(character));
    // Must change before ShowSelectUI, which compares the windows with SelectedBooster().
    const int previous = std::exchange(selectedIndex, selected);
    CharacterBoosterHelper::SelectBooster(character);
    ShowSelectUI(previous, selected, input);
    // If both places are equal, as can happen on opening, the same marsh is told twice. The
    // callback follows last and so finds the new choice in place.
    for (const int place : {previous, selected}) Marsh(place).OnSelectChanged(character, input == DirectionInput::Instant);
    if (onSelect) onSelect();
}

void CharacterBoosterSelector::ShowSelectUI(int prevIndex, int thisIndex, DirectionInput input)
{
    MarshSelector &chosen = Marsh(thisIndex), &former = Marsh(prevIndex);
    const bool instant = input == DirectionInput::Instant || unlockedCount == 0;
    // With nobody unlocked there are no neighbours, as GetPrevIndex and GetNextIndex would give
    // -1, so the chosen one is placed alone.
    if (unlockedCount == 0) chosen.MoveTo(*center, true);
    else if (instant)
    {
        // The order settles who ends where when one marsh has several roles. With two unlocked,
        // the other one goes left and then right, and stays right. With one unlocked, it is its
        // own neighbour, and the last move brings it back to the center.
        former.MoveTo(*standBy, true);
        Marsh(GetPrevIndex(thisIndex)).MoveTo(*left, true);
        Marsh(GetNextIndex(thisIndex)).MoveTo(*right, true);
        chosen.MoveTo(*center, true, true);
    }
    else
    {
        const bool turnsLeft = input == DirectionInput::Left;
        // The newcomer is first put at the side it enters from, without animation, and then slides
        // in while the former one leaves by the opposite side.
        chosen.MoveTo(turnsLeft ? *right : *left, true);
        former.MoveTo(turnsLeft ? *left : *right, false);
        chosen.MoveTo(*center, false);
    }
    for (const Weak<CharacterWindowView>& window : characterWindows)
        window->Show(unlockedCount > 0 && window->BoosterIndex() == SelectedBooster(), instant);
}

bool CharacterBoosterSelector::CheckSelectedIsUnlocked(std::string_view operation) const
{
    // The Korean message says that selecting a booster that is not unlocked was attempted, and
    // asks to check the logic.
    if (IsUnlocked(selectedIndex)) return true;
    Q7NLogger::LogError("(CharacterBoosterSelector_{}) 언락되지 않은 부스터를 선택 시도했습니다. 로직을 체크해주세요.", operation);
    return false;
}

bool CharacterBoosterSelector::TrySelectBooster(int selected, DirectionInput input)
{
    // Brings a place such as 7 back to 4, since at() would throw in SelectByIndex.
    selected = std::clamp(selected, 0, int(BoosterIndexes.size()) - 1);
    if (unlockedCount < 2 || selected == selectedIndex || !CheckSelectedIsUnlocked("TrySelectBooster")) return false;
    SelectByIndex(selected, input);
    return true;
}

void CharacterBoosterSelector::SelectPrev()
{
    // The count is tested first so that a carousel with nobody unlocked does not log an error. The
    // ring wraps: with three unlocked, going back from place 0 leads to 2.
    if (unlockedCount > 0 && CheckSelectedIsUnlocked("SelectPrev")) TrySelectBooster(GetPrevIndex(selectedIndex), DirectionInput::Right);
}

void CharacterBoosterSelector::SelectNext()
{
    if (unlockedCount > 0 && CheckSelectedIsUnlocked("SelectNext")) TrySelectBooster(GetNextIndex(selectedIndex), DirectionInput::Left);
}

void CharacterBoosterSelector::SelectThis()
{
    // selectors is empty before Initialize and after Reset, when Marsh would throw.
    if (!IsUnlocked(selectedIndex) && !selectors.empty()) Marsh(selectedIndex).OnClickLock();
}

void CharacterBoosterSelector::OnClickCharacterWindow(int index)
{
    const CharacterIndex character = BoosterIndexes.at(size_t(index));
    if (!IsUnlocked(index)) return ExplainLock(index);
    if (!CharacterBoosterHelper::IsPlayable(character, CheckLevel()))
    {
        // While a toast is still up, further clicks end here instead of stacking messages.
        if (toastMessage && toastMessage->IsActive()) return;
        // Not below the center, where the stage's window would cut it.
        toastMessage = ToastMessageAnim::ShowOnPopup(WhyUnavailable(character), GetNode(), ToastMessageAnim::TextColor::Purple, 2);
    }
    // The clicked place can be several steps away, so the carousel jumps there rather than
    // turning.
    TrySelectBooster(index, DirectionInput::Instant);
}

std::string CharacterBoosterSelector::WhyUnavailable(CharacterIndex character)
{
    if (character == CustomCharacterBoosterIndex::Rainbow)
        return Localized(EventStanding::CanBecomeMaster ? "READYPOPUP_NOT_AVAILABLE_MASTER" : "Vizud Azere event will return soon!");
    return Localized("READYPOPUP_NOT_AVAILABLE_HERO");
}

void CharacterBoosterSelector::ExplainLock(int place)
{
    const int firstLevel = CharacterBoosterHelper::GetUnlockLevel(BoosterIndexes.at(size_t(place))) + 1;
    CharacterWindowView& window = *characterWindows.at(size_t(place));
    levelText->SetText(Q7NModule::Utility::Replace(Localized("POPUP_READY_CHARACTER_UNLOCK_LEVEL"), "[level]", std::to_string(firstLevel)));
    lockedMessageBubble->GetNode().SetPosition(window.GetNode().Position());
    MessageBubble::MessageBubbleHelper::ShowAsyncWithoutSetting(*lockedMessageBubble).Start();
    window.ShowLockedAsync().Start();
}

// ---- following a finger

void CharacterBoosterSelector::OnDragStart()
{
    for (const Weak<MarshSelector>& marsh : selectors) marsh->OnDragStart();
}

void CharacterBoosterSelector::ScrollTo(int dir, float scrollDist)
{
    if (unlockedCount == 0) return;
    const std::array anchors{left, center, right};
    // Visits the previous, the selected and the next marsh, giving each the anchor that lies dir
    // further on. For dir 1 these are center, right and left; for dir -1 right, left and center;
    // for dir 0 their own. Adding 3 keeps the index from going negative at -1 + 0.
    for (int step = 0, place = GetPrevIndex(selectedIndex); step < 3; ++step, place = GetNextIndex(place))
        Marsh(place).OnScroll(*anchors[size_t(dir + step + 3) % 3], scrollDist);
}

// ---- a new friend

void CharacterBoosterSelector::ShowTutorial(CharacterIndex unlocked)
{
    const int place = PlaceOf(unlocked);
    const std::string name = Localized(CharacterBoosterTypeConvertExtension::GetCharacterName(unlocked));
    tutorial->SetTutorial(Marsh(place), Localized("Your new friend[newline]{0} is unlocked!", name), *characterWindows.at(size_t(place)));
    // Recorded when the tutorial is set up, not when the player dismisses it.
    CharacterBoosterHelper::OnShowUnlockTutorial(unlocked);
}

void CharacterBoosterSelector::EndTutorialForce()
{
    // Ends it the way a click does, which also works if none is open, because its target is then
    // null.
    if (tutorial && tutorial->HasNode()) tutorial->OnClick();
}
