/*
 * Shows the phone's own sheets in three styles over a running level. For each, the script starts
 * the sheet, checks that its texts fit, takes a picture, closes it and waits for its answer.
 */
#include "sandbox/phone/Sheet.h"

#include "engine/text/Text.h"
#include "platform/core/Platform.h"
#include "tests/GameTest.h"

using namespace Engine;
using Sandbox::Sheet;

class PhoneSheets : public GameTest
{};

TEST_F(PhoneSheets, StandAboveTheRunningGameAndTakeItsBackKey)
{
    const std::pair<const char*, Sheet> sheets[] = {
        {"PhoneAlert",
         {.title = "Notice",
          .message = "By playing you agree to the Terms of Service and confirm that you have read the Privacy Policy. 이용약관 利用規約",
          .links = {{"Terms of Service", ""}, {"Privacy Policy", ""}},
          .positive = "OK",
          .negative = "Not now"}},
        {"PhoneChooser",
         {.style = Sheet::Style::Bottom,
          .caption = "Sign in",
          .title = "Choose an account",
          .choices = {{"Ada Almond", "ada@example.com"}, {"Ben Butter", "ben@example.com"}, {"Cleo Cocoa"}},
          .negative = "Cancel"}},
        {"PhoneBrowser",
         {.style = Sheet::Style::App,
          .caption = "https://sandbox.invalid/terms",
          .title = "Browser",
          .message = "A page.",
          .positive = "Back"}}};
    Play([&]
    {
        WaitUntil(Vorteq::Platform::IsInitialized);
        WaitForTurn();
        for (const auto& [name, sheet] : sheets)
        {
            // Show gives back a task at once, which leaves the script free to look at the sheet
            // and close it.
            const Task<Sheet::Answer> answer = Sheet::Show(sheet);
            Wait(0.3);
            for (const Text* text : WaitFor("PhoneSheet").GetAllBelow<Text>()) EXPECT_FALSE(text->Overflows()) << text->GetText();
            Shoot(name);
            if (sheet.choices.empty()) PressBack();
            else Tap("SheetChoice1");
            WaitUntil([&] { return answer.IsDone(); });
        }
        // A move succeeds only if the last sheet has given the input back to the game.
        MakeMove();
    });
}
