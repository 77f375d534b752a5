/*
 * Draws the road of levels as a column of winding buttons with a marker on the current one.
 * Initialize has to run first: it makes the buttons, sets their states and scrolls to the current
 * level. After a win, ShowClearEffect changes the finished button and RefreshButton sends the
 * marker on. Scrolling is given as a share, 0 at the lower end and 1 at the upper.
 */
#include "game/modes/match3d/LevelMapScrollView.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Template.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"

namespace Custom::Match3D
{

REGISTER(LevelButton)
REGISTER(LevelMapScrollView)

// ---- a level

void LevelButton::Initialize(int levelIndex, LevelState state, std::string_view prize)
{
    levelNumber->SetText(std::to_string(levelIndex + 1));
    sweet->SetSprite(std::string(prize));
    // Buttons are used again, and RefreshState may have left these two shrunk.
    sweet->GetNode().SetScale(1);
    check->SetScale(1);
    Show(state);
}

void LevelButton::Show(LevelState state)
{
    const bool isCleared = state == LevelState::Cleared;
    bg->SetSprite(images.at(size_t(state)));
    levelNumber->GetNode().SetActive(!isCleared);
    sweet->GetNode().SetActive(isCleared);
    check->SetActive(isCleared);
}

void LevelButton::RefreshState(LevelState state)
{
    Show(state);
    particle->Play();
    if (state != LevelState::Cleared) return;
    SimpleSound::Play("claim_btn");
    for (Node* appears : {&sweet->GetNode(), &*check})
    {
        appears->SetScale(0);
        ScaleTo(*appears, 1, 0.4f).SetEase(EaseKind::OutBack).SetDelay(appears == &*check ? 0.2f : 0);
    }
}

// ---- the road

static constexpr float apart = 165, firstHeight = 250, sway = 190; // as the road is drawn

// An index past the end means the last button. With no buttons the index becomes -1, which at()
// answers with an exception.
LevelButton& LevelMapScrollView::ButtonOf(int levelIndex) const
{
    return *levelButtons.at(size_t(std::min(levelIndex, int(levelButtons.size()) - 1)));
}

void LevelMapScrollView::Initialize(int targetLevelIndex, const std::vector<std::string>& prizes)
{
    using enum LevelButton::LevelState;
    const Ref<Template> look = Template::Named("LevelButton");
    for (int i = 0; i < int(prizes.size()); ++i)
    {
        if (int(levelButtons.size()) == i)
        {
            Node& made = *look->Make(marker->Parent());
            // Four buttons make one bend: index 5 lies at x 190 and y 250 + 5 * 165 = 1075.
            const float bends[] = {0, sway, 0, -sway};
            made.SetAnchoredPosition({bends[i % 4], firstHeight + apart * float(i), 0});
            made.SetAsFirst(); // the nearer ones lie on top, and the marker on all
            levelButtons.push_back(made.Get<LevelButton>());
        }
        levelButtons[size_t(i)]->Initialize(i,
                                            i == targetLevelIndex  ? Current
                                            : i > targetLevelIndex ? Locked
                                                                   : Cleared,
                                            prizes[size_t(i)]);
    }
    current = targetLevelIndex;
    marker->SetLocalPosition(GetTargetButton(current).LocalPosition());
    scrollRect->Stop();
    scrollRect->SetShare({0, ShareOf(current)});
}

// Places the level 42% up the view. With a view of 1000 and a road of 3000, index 8 is at 1570,
// and (1570 - 420) / 2000 = 0.575. The clamp holds the ends of the road, and the 1 avoids a
// division by zero when all of it fits.
float LevelMapScrollView::ShareOf(int levelIndex) const
{
    constexpr float focus = 0.42f; // of the view's height, from below
    const float view = scrollRect->GetNode().LocalRect().height, all = scrollRect->Content().LocalRect().height;
    const float height = firstHeight + apart * float(std::min(levelIndex, int(levelButtons.size()) - 1));
    return std::clamp((height - focus * view) / std::max(all - view, 1.f), 0.f, 1.f);
}

Task<> LevelMapScrollView::ShowWholeWay()
{
    constexpr float before = 1, seconds = 3;
    scrollRect->SetShare({0, 1});
    co_await Frame.Delay(before, WhileInUse());
    const float goal = ShareOf(current);
    for (float part = 0; part < 1;)
    {
        co_await Frame.Next(WhileInUse());
        part = std::min(part + Frame.Delta / seconds, 1.f);
        // Starts and ends gently: a quarter of the time covers about 16% of the way. Since part is
        // capped at 1, the last step lands exactly on the goal.
        scrollRect->SetShare({0, Lerp(1.f, goal, part * part * (3 - 2 * part))});
    }
}

void LevelMapScrollView::ShowClearEffect(int targetLevelIndex)
{
    NameFailure("LevelMapScrollView.ShowClearEffect : ",
                [&] { ButtonOf(targetLevelIndex).RefreshState(LevelButton::LevelState::Cleared); });
}

void LevelMapScrollView::RefreshButton(int targetLevelIndex)
{
    // Past the last button the marker stays where it is, but the sound still plays. The move is
    // started and not waited for.
    if (targetLevelIndex < int(levelButtons.size()))
        NameFailure("LevelMapScrollView.RefreshButton : ", AnimateMoveMarker(targetLevelIndex)).Start();
    SimpleSound::Play("levelup");
}

Task<> LevelMapScrollView::AnimateMoveMarker(int targetLevelIndex)
{
    co_await MoveLocalTo(*marker, GetTargetButton(targetLevelIndex).LocalPosition(), 0.1f).Ended();
    // The view may have gone during the move, so this comes before its members are touched again.
    WhileInUse().ThrowIfCancelled();
    current = targetLevelIndex;
    ButtonOf(targetLevelIndex).RefreshState(LevelButton::LevelState::Current);
    co_await Frame.Delay(0.5, WhileInUse());
}

}
