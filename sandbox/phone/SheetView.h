/*
 * Declares the component behind one open sheet: it keeps the sheet's content, the nodes that show
 * it and the completion that carries the answer to whoever waits on WhenAnswered.
 */
#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "sandbox/phone/Sheet.h"

namespace Sandbox
{

/// One sheet on the screen.
class SheetView : public Engine::Component
{
    DESCRIBE(SheetView, Engine::Component, camera, fade, card, handle, bar, caption, title, message, positive, negative, OnClickPositive,
             OnClickNegative, OnClickOutside, OnClickLink)

public:
    /// Above so many others that are open.
    static Engine::Ref<SheetView> Open(Sheet sheet, int level);

    const Sheet& Content() const { return sheet; }
    Engine::Task<Sheet::Answer> WhenAnswered() { return answered.Wait(); }

    // Does not ask whether the sheet is dismissible, as Dismiss does.
    void Close(Sheet::Answer answer) { answered.Set(answer); }

    void OnClickPositive() { Close({Sheet::Answer::Positive}); }
    void OnClickNegative() { Close({Sheet::Answer::Negative}); }
    void OnClickOutside();
    void Dismiss();
    void OnClickLink(int index);

private:
    void OnLateUpdate() override;
    void MakeChoices();
    void CountDown();
    void Arrange(Engine::Vector2 screen);
    float PlaceText(Engine::Text& text, const std::string& words, float top, float mostHeight) const;
    float PlaceButtons(float top) const;
    std::string MessageWithLinks() const;

    Engine::Weak<Engine::Camera> camera;
    Engine::Weak<Engine::Opacity> fade;
    // The picture is not among the described members: Open makes it, and it stays null for a sheet
    // that names none.
    Engine::Weak<Engine::Node> card, handle, bar, positive, negative, picture;
    Engine::Weak<Engine::Text> caption, title, message;

    // The view's own copy, which the countdown changes. Its address is also how CountDown tells
    // whether this sheet is in front.
    Sheet sheet;
    // A row's place here is the index that its answer carries.
    std::vector<Engine::Weak<Engine::Node>> choices;
    Engine::Completion<Sheet::Answer> answered{*this};
    Engine::Vector2 arrangedFor;
    // Age and counted are in real seconds; age runs from the opening on, counted only while the
    // sheet is in front.
    float restingHeight = 0, age = 0, counted = 0;
};

}
