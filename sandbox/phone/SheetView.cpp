/*
 * Builds one sheet from templates, lays it out from top to bottom and turns touches into its
 * answer. Open fills the view once; from then on each late update fits the canvas, arranges the
 * card again if the screen has changed its size, moves the entrance on and runs the countdown. In
 * the layout, top is the distance already used below the card's upper edge, so positions are its
 * negative. Buttons, choices and the back key all end in the same completion, for which
 * Sheet::Show waits.
 */
#include "sandbox/phone/SheetView.h"

#include "engine/device/Phone.h"
#include "engine/drawing/Canvas.h"
#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace Sandbox
{

using namespace Engine;

REGISTER(SheetView)

namespace
{

constexpr float margin = 44, gap = 20, corner = 50; // the corners of a card that reaches the screen's edge lie beyond it
constexpr float widest = 780; // a column of text, on a screen that lies on its side
constexpr float enteringSeconds = 0.15f;

// Takes a whole UTF-8 character, not a byte: the bytes that continue one look like 10xxxxxx, so
// "Éva" gives the two bytes of "É". An empty label gives an empty text.
std::string FirstCharacter(const std::string& text)
{
    size_t end = std::min<size_t>(1, text.size());
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    return text.substr(0, end);
}

}

Ref<SheetView> SheetView::Open(Sheet sheet, int level)
{
    const Ref<Node> node = Template::Named("PhoneSheet")->Make(Scenes::Kept().Root());
    // Each level lies 5000 further up, so the third sheet is at 30000 and apart from those below
    // it.
    node->SetLocalPosition({0, 20000 + 5000 * float(level), 0});
    const Ref<SheetView> view(node->Get<SheetView>());
    // Must be in place before the choices and the picture are made, as both are read from it.
    view->sheet = std::move(sheet);
    view->camera->SetDepth(view->camera->Depth() + float(level));
    view->MakeChoices();
    if (!view->sheet.picture.empty()) view->picture = Template::Named(view->sheet.picture)->Make(view->card);
    // Comes after the rows and the picture, so that they get the phone's layer too.
    node->SetLayerBelow(Layers::Number("Phone"));
    // Arranges the card and makes it transparent before it is first seen. The sheet is not in
    // front yet, so its countdown does not move.
    view->OnLateUpdate();
    return view;
}

void SheetView::MakeChoices()
{
    constexpr Color colors[] = {{0.12f, 0.34f, 0.77f}, {0.76f, 0.25f, 0.4f}, {0.1f, 0.52f, 0.42f}, {0.8f, 0.45f, 0.1f}};
    for (const Sheet::Choice& choice : sheet.choices)
    {
        const int index = int(choices.size());
        const Ref<Node> row = Template::Named("PhoneChoice")->Make(card);
        row->SetName(fmt::format("SheetChoice{}", index));
        // The colors repeat: the fifth row has the first one again.
        row->Find("Disc")->Get<Image>()->SetColor(colors[size_t(index) % std::size(colors)]);
        row->Find("Disc/Initial")->Get<Text>()->SetText(FirstCharacter(choice.label));
        const std::string detail =
            choice.detail.empty() ? "" : fmt::format("<br><size=80%><color=#5b6170>{}</color></size>", choice.detail);
        row->Find("Label")->Get<Text>()->SetText(choice.label + detail);
        row->Get<Button>()->Clicked.Add(*this, [this, index] { answered.Set(Sheet::Answer{Sheet::Answer::Chosen, index}); });
        choices.emplace_back(row);
    }
}

void SheetView::OnLateUpdate()
{
    Node& screen = fade->GetNode();
    screen.Get<Canvas>()->Fit();
    // Runs only when the size has changed, and needs the canvas fitted first.
    if (screen.Size() != arrangedFor) Arrange(arrangedFor = screen.Size());

    // Fast at first, then slower: after half of the time 0.25 is left to go, which puts a dialog 4
    // below its place and other sheets 20.
    const float toGo = std::pow(1 - std::min(age / enteringSeconds, 1.f), 2.f);
    fade->SetAlpha(1 - toGo);
    card->SetAnchoredPosition({0, restingHeight - toGo * (sheet.style == Sheet::Style::Dialog ? 16 : 80), 0});
    age += Frame.RealDelta;
    if (sheet.countdown > 0) CountDown();
}

// Counts whole seconds down on the locked positive button: with 5 to count and 2.4 gone it shows
// 3. At the end the button gets its label and can be pressed.
void SheetView::CountDown()
{
    // Time stands still while another sheet lies above this one.
    if (Sheet::Front() == &sheet) counted += Frame.RealDelta;
    const int left = sheet.countdown - int(counted);
    positive->Get<Button>()->SetInteractable(left <= 0);
    positive->GetBelow<Text>()->SetText(left > 0 ? std::to_string(left) : sheet.positive);
    if (left > 0) return;
    // With 0 here the late update does not come back, so onCountedDown runs once. The negative
    // label is emptied as well, or the next Arrange would bring its button back.
    sheet.countdown = 0;
    sheet.negative.clear();
    negative->SetActive(false);
    if (sheet.onCountedDown) sheet.onCountedDown();
}

void SheetView::Arrange(Vector2 screen)
{
    const bool isApp = sheet.style == Sheet::Style::App, isBottom = sheet.style == Sheet::Style::Bottom;
    const float width = isApp ? screen.x + 2 : isBottom ? 722 : 620;
    // The width is needed now, since PlaceText and PlaceButtons read it from the card; the height
    // is known only at the end.
    card->SetSize({width, 0});
    handle->SetActive(isBottom);
    bar->SetActive(isApp && !sheet.caption.empty());

    float top = isApp ? corner + 36 : isBottom ? 56 : margin;
    bar->SetSize({width - margin, 76});
    bar->SetAnchoredPosition({0, -top - 18, 0});
    top = PlaceText(*caption, sheet.caption, top, 36) + (isApp ? 56 : 0);
    top = PlaceText(*title, sheet.title, top, 170);
    constexpr float roomForButtons = 280;
    if (picture)
    {
        const float height = picture->Size().y;
        // What is left after the texts above and 400 kept for the rest decides the scale: a
        // picture 800 high with 600 left gets 0.75. It is not enlarged, nor made smaller than 0.3.
        const float scale = std::clamp((screen.y - top - roomForButtons - 120) / height, 0.3f, 1.f);
        picture->SetScale(scale);
        picture->SetAnchoredPosition({0, -top - scale * height / 2, 0});
        top += scale * height + 2 * gap;
    }
    const float rowHeight = choices.empty() ? 0 : choices.front()->Size().y;
    // The message may take what the rows of choices and the buttons leave over.
    top = PlaceText(*message, MessageWithLinks(), top, screen.y - top - rowHeight * float(choices.size()) - roomForButtons);
    for (const Weak<Node>& row : choices)
    {
        row->SetSize({std::min(width, widest) - 2, rowHeight});
        row->SetAnchoredPosition({0, -top - rowHeight / 2, 0});
        top += rowHeight;
    }
    const float height = PlaceButtons(top + gap) + 36;

    card->SetSize({width, isApp ? screen.y + 2 * corner : isBottom ? height + corner : height});
    // On a screen 1280 high, a bottom sheet with 500 of content is 550 high and rests at -415: it
    // shows its 500 and has its lower corners 50 beyond the edge. The others rest in the middle.
    restingHeight = isBottom ? (height - corner - screen.y) / 2 : 0;
}

/// These answer where the next part begins.
float SheetView::PlaceText(Text& text, const std::string& words, float top, float mostHeight) const
{
    text.GetNode().SetActive(!words.empty());
    // A part without words takes no room, not even the gap.
    if (words.empty()) return top;
    text.SetText(words);
    const float width = std::min(card->Size().x, widest) - 2 * margin, height = std::min(text.PreferredSize(width).y + 1, mostHeight);
    text.GetNode().SetSize({width, height});
    text.GetNode().SetAnchoredPosition({0, -top - height / 2, 0});
    return top + height + gap;
}

// Places buttons from the right, the positive one first, and starts a new row when one does not
// fit. With a room of 532, a button of 300 leaves the next one from -54 on; if that is 260 wide it
// would reach -314, past the edge at -266, and so goes below.
float SheetView::PlaceButtons(float top) const
{
    const float room = std::min(card->Size().x, widest) - 2 * margin, height = positive->Size().y;
    float right = room / 2, bottom = top;
    for (const auto& [button, label] : {std::pair(positive.IfAlive(), sheet.positive), std::pair(negative.IfAlive(), sheet.negative)})
    {
        button->SetActive(!label.empty());
        if (label.empty()) continue;
        Text& text = *button->GetBelow<Text>();
        text.SetText(label);
        const float width = std::clamp(text.PreferredSize().x + 72, 140.f, room);
        if (right - width < -room / 2)
        {
            right = room / 2;
            top = bottom + gap;
        }
        button->SetSize({width, height});
        button->SetAnchoredPosition({right - width / 2, -top - height / 2, 0});
        right -= width + gap;
        bottom = top + height;
    }
    return bottom;
}

// Goes through the message and wraps each place where a link's text begins; where several match,
// the first in the list wins. The number in the tag is the link's index, which OnClickLink gets
// back. Links without text are passed over, because they would match everywhere and the loop would
// not move on.
std::string SheetView::MessageWithLinks() const
{
    std::string tagged;
    for (std::string_view rest = sheet.message; !rest.empty();)
    {
        const auto link =
            std::ranges::find_if(sheet.links, [&](const Sheet::Link& one) { return !one.text.empty() && rest.starts_with(one.text); });
        if (link == sheet.links.end()) tagged += rest.front();
        else tagged += fmt::format("<link={}><b><color=#1f56c4>{}</color></b></link>", link - sheet.links.begin(), link->text);
        rest.remove_prefix(link == sheet.links.end() ? 1 : link->text.size());
    }
    return tagged;
}

/// Terms are not passed by a tap that has missed them.
void SheetView::OnClickOutside()
{
    if (sheet.links.empty()) Dismiss();
}

void SheetView::Dismiss()
{
    // A default answer is Dismissed with choice -1. A sheet that insists on a choice ignores the
    // request.
    if (sheet.isDismissible) answered.Set(Sheet::Answer());
}

void SheetView::OnClickLink(int index)
{
    // Opening a link gives no answer, so the sheet stays. at throws for a number that no link has.
    const Sheet::Link& link = sheet.links.at(size_t(index));
    if (link.onOpen) link.onOpen();
    Phone::Get().OpenURL(link.url);
}

}
