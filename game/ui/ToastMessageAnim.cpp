/*
 * Shows a short message on a pooled object, which is styled, measured and reset before a tween
 * sequence grows, lifts and fades it. A map finds the running toast by its key, so that a new one
 * can end the old one first. However a toast ends, OnDisabled kills its tweens and clears its
 * entry in the map.
 */
#include "game/ui/ToastMessageAnim.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fades.h"
#include "game/data/Extensions.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(ToastMessageAnim)

[[clang::no_destroy]] static std::map<std::string, Weak<ToastMessageAnim>> messageAnims;

Ptr<ToastMessageAnim> ToastMessageAnim::Show(std::string message, float fontSize, Parent parent, TextColor textColor, std::string key,
                                             float dur, Vector3 position)
{
    Hide(key);
    const Ptr<ToastMessageAnim> toast = Pool::GetItem<ToastMessageAnim>(parent);
    if (!Assertion::Check(bool(toast), "(Show) instance is null!")) return nullptr;
    // Without a key it goes by its own id, so that toasts without one do not replace each other.
    toast->key = key.empty() ? std::to_string(toast->Id()) : std::move(key);

    Text& text = *toast->messageText;
    text.SetStyle(textColor == TextColor::Brown ? toast->brown : toast->purple);
    text.SetText(std::move(message));
    text.SetFontSize(fontSize);
    // A toast from the pool may have faded to 0 in its last use.
    text.SetAlpha(1);

    const Vector2 room = text.GetNode().Size(), size = text.PreferredSize(room.x);
    toast->plate->GetNode().SetActive(textColor == TextColor::Purple);
    // The plate is 36 wider on either side and 22 higher above and below: a text of 300 by 50 that
    // fits its room gets 372 by 94.
    toast->plate->GetNode().SetSize({std::min(size.x, room.x) + 72, std::min(size.y, room.y) + 44});
    toast->plate->SetAlpha(1);

    toast->GetNode().SetLocalPosition({});
    toast->GetNode().SetScale(1);
    if (Canvas* canvas = toast->canvasRectTransform->Get<Canvas>()) canvas->Fit();
    toast->scaleRoot->SetScale(Vector3());
    toast->scaleRoot->SetLocalPosition({});
    toast->Display(dur, position);
    return toast;
}

void ToastMessageAnim::Display(float dur, Vector3 position)
{
    if (Dot(position, position) >= 1e-10f)
    {
        if (!Assertion::Check(bool(Camera::Main()), "(ToastMessageAnim) mainCam is null")) return Abandon(); // it would never end
        const Vector3 seen = Camera::Main()->WorldToViewport(position);
        const Vector2 size = canvasRectTransform->Size();
        // The viewport runs from 0 to 1 and the offset counts from the middle: 0.75 across a
        // canvas 1000 wide gives 250.
        scaleRoot->SetAnchoredPosition({(seen.x - 0.5f) * size.x, (seen.y - 0.5f) * size.y});
    }
    // With a dur of 2 the fades run from 1.6 to 1.8 and the move until 2. With 0.5 they run from
    // 0.4 to 0.6, so the sequence outlasts the move.
    Sequence::Make()
        .Append(MoveLocalTo(*scaleRoot, {0, 50}, dur).SetRelative())
        .Join(ScaleTo(*scaleRoot, 1, 0.2f))
        .Insert(0.8f * dur, FadeTo(*messageText, 0, 0.2f))
        .Insert(0.8f * dur, FadeTo(*plate, 0, 0.2f))
        .SetId(Id())
        .SetTarget(*this)
        .OnStart([this]
    {
        messageAnims[key] = this;
    }).OnComplete([this] { Abandon(); });
}

void ToastMessageAnim::Hide(const std::string& key)
{
    if (const auto found = messageAnims.find(key); found != messageAnims.end() && found->second) found->second->Abandon();
}

void ToastMessageAnim::Abandon()
{
    // OnDisabled calls this too, perhaps for a toast that has already gone back, so one that is
    // not in use is left alone.
    if (Pool::IsOccupied(GetNode())) Pool::AbandonImmediate(GetNode());
}

/// It has ended; or what it stood on was hidden, and it must not come back with that.
void ToastMessageAnim::OnDisabled()
{
    Tweens::Kill(Id());
    // Only its own entry is erased, as a newer toast may have taken the key by now.
    if (const auto found = messageAnims.find(key); found != messageAnims.end() && found->second.IfAlive() == this)
        messageAnims.erase(found);
    if (!Extensions::IsBeingDestroyed(GetNode())) Abandon();
}
