/*
 * Plays the story: first the opening animation, then the dialogue boxes in turn, and at the end
 * the continue button in place of skip. OnWillEnter resets everything and starts ShowAnimation,
 * which runs on across its waits. A skip can fall into any of them, so OnClickSkip cancels the
 * token, sets a flag and stops the dialogue before it closes the popup.
 */
#include "game/lobby/story/ShowStoryPopup.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/Prelude.h"
#include "game/ui/animations/AnimationAwaiter.h"
#include "game/ui/PopupUtility.h"

REGISTER(CharacterDialogAnimator)
REGISTER(ShowStoryPopup)

std::string StoryDialogData::Line(size_t index)
{
    // The keys count from 1, so index 0 looks up Custom_Story_1.
    return LocalizationHelper::GetString(fmt::format("Custom_Story_{0}", index + 1), StoryDialogueContents.at(index));
}

void CharacterDialogAnimator::Reset()
{
    // Folded in x alone, so that the box opens sideways at its full height.
    textBox->SetScale({0, 1, 1});
    characterIcon->SetAlpha(0);
    dialogText->SetAlpha(0);
}

Sequence& CharacterDialogAnimator::AnimateDialog(std::string dialogueContent)
{
    Node& picture = characterIcon->GetNode();
    // Read before the picture is moved 20 down, since this is the height to which the tween brings
    // it back.
    const Vector3 place = picture.LocalPosition();
    picture.SetScale(0.95f);
    picture.SetLocalPosition(place - Vector3(0, 20, 0));
    dialogText->SetText(std::move(dialogueContent));
    Reset();

    // All five tweens run together over descAnimDuration: the first is appended and the others
    // join it. A mirrored box unfolds to -1 in x.
    return Sequence::Make()
        .Append(ScaleTo(*textBox, Axis::X, isReverseX ? -1 : 1, descAnimDuration).SetEase(Ease(EaseKind::OutBack, 1)))
        .Join(FadeTo(*characterIcon, 1, descAnimDuration))
        .Join(ScaleTo(picture, 1, descAnimDuration).SetEase(Ease(EaseKind::OutBack, 0.7f)))
        .Join(MoveLocalTo(picture, Axis::Y, place.y, descAnimDuration).SetEase(EaseKind::OutQuart))
        .Join(FadeTo(*dialogText, 1, descAnimDuration).SetEase(EaseKind::Linear));
}

void ShowStoryPopup::OnWillEnter()
{
    // Must precede ShowAnimation, which takes its token at the start: one cancelled by a skip on
    // an earlier visit would end it early.
    skipToken.Renew();
    isAnimateEnd = isAnimateKilled = false;
    sortingGroup->SetSorting(Canvas()->GetSortingLayer(), Canvas()->SortingOrder() - CanvasAndSortingGroupDifference);
    for (const Weak<CharacterDialogAnimator>& animator : dialogAnimators) animator->Reset();
    dialogRoot->GetNode().SetActive(false);
    dialogRoot->SetAlpha(0);
    skipButtonRoot->GetNode().SetActive(true);
    skipButtonRoot->SetAlpha(0);
    continueButtonRoot->SetActive(false);
    ShowAnimation().Start();
}

Task<> ShowStoryPopup::ShowAnimation()
{
    const Cancellation::Token skipped = skipToken.GetToken();
    FadeTo(*skipButtonRoot, 1, 0.3f);
    co_await animationAwaiter->WaitForAnimationEnd(skipped);
    if (skipped.IsCancelled() || !IsAlive()) co_return LogHelper::SendVerboseLog("ShowStoryPopup.ShowAnimation : canceled");

    dialogRoot->GetNode().SetActive(true);
    Sequence& lines = Sequence::Make();
    dialogue = lines.SetTarget(*this);
    lines.Append(FadeTo(*dialogRoot, 1, 0.25f));
    // The boxes are all prepared here at once, then play one after another with half a second
    // after each.
    for (size_t i = 0; i < dialogAnimators.size(); ++i)
        lines.Append(dialogAnimators[i]->AnimateDialog(StoryDialogData::Line(i))).Wait(0.5f);
    co_await lines.Ended();

    isAnimateEnd = true;
    // After a skip the popup is already closing, so the buttons are left alone.
    if (isAnimateKilled || !IsAlive()) co_return;
    skipButtonRoot->GetNode().SetActive(false);
    continueButtonRoot->SetActive(true);
}

void ShowStoryPopup::OnClickSkip()
{
    // Set before the dialogue is stopped, so that ShowAnimation finds it whenever it resumes.
    isAnimateKilled = true;
    skipToken.Cancel();
    dialogue.Stop();
    OnClickClose();
}

Task<> StoryController::ShowStoryPopupIfCan()
{
    if (CanShow()) co_await PopupUtility::ShowAsync<ShowStoryPopup>();
}
