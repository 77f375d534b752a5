#pragma once

#include "engine/core/Task.h"

#include <functional>
#include <string>
#include <vector>

namespace Sandbox
{

/// Something that the phone itself shows above the game. While it is open the game has neither the focus nor any touch or key.
///
///     const Sheet::Answer answer = co_await Sheet::Show({.style = Sheet::Style::Bottom, .title = "Choose an account",
///                                                        .choices = {{"Ada", "ada@example.com"}}, .negative = "Cancel"});
///
/// Tests tap the nodes "SheetPositive", "SheetNegative" and "SheetChoice0", "SheetChoice1"…, or press the back key.
struct Sheet
{
    enum class Style {
        Dialog, // a card in the middle; dialogs and bottom sheets wait for their turn
        Bottom, // slides up from the lower edge: choosers, payments, forms
        App, // another app, in front at once: the game is paused until it closes
    };
    struct Choice
    {
        std::string label, detail = {};
    };
    struct Link
    {
        std::string text, url; // the text is a part of the message
        std::function<void()> onOpen = {};
    };
    struct Answer
    {
        enum Kind { Dismissed, Positive, Negative, Chosen } kind = Dismissed;
        int choice = -1;
    };

    Style style = Style::Dialog;
    std::string caption = {}; // who is asking, in small letters above the title
    std::string title = {}, message = {};
    std::vector<Link> links = {};
    std::vector<Choice> choices = {};
    std::string positive = {}, negative = {}; // labels; no button for an empty one
    bool isDismissible = true; // by the back key, and without links by a touch beside it
    std::string picture = {}; // a template, shown below the title
    int countdown = 0; // seconds that the positive button counts, while the sheet is in front, before it takes the negative one's place
    std::function<void()> onCountedDown = {};

    static Engine::Task<Answer> Show(Sheet sheet);

    /// The one that takes touches now, or null.
    static const Sheet* Front();
    static void Close(Answer answer); // that one, as if it had been touched
};

}
