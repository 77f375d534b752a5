/*
 * Splits the SCREENS environment variable into words and collects the languages and shapes they
 * ask for, then reports active texts that overflow their node as test failures. A list that no
 * word has filled gets one default, English or 720x1280.
 */
#include "tests/screens/Wishes.h"

#include "engine/drawing/Camera.h"
#include "engine/text/Text.h"
#include "game/app/LocalizationMediator.h"

using namespace Engine;

void ScreenShape::Use() const
{
    Screen::SetSize({float(width), float(height)});
    // 1080x2400 is taller than 2 * 1080 = 2160, so a twentieth, 120, comes off and 2280 stay safe;
    // 720x1280 stays below 1440 and sets no safe area.
    if (height > 2 * width) Screen::SetSafeArea({0, 0, float(width), float(height - height / 20)});
}

ScreenWishes::ScreenWishes()
{
    const char* const given = std::getenv("SCREENS");
    std::istringstream words(given ? given : "");
    for (std::string word; words >> word;)
    {
        ScreenShape shape{};
        // Group words assign instead of appending, so they drop what earlier words added: after
        // "1280x720 shapes" only the three listed shapes remain.
        if (word == "all" || word == "languages") pictured = LocalizationMediator::SupportedLanguages();
        if (word == "all" || word == "shapes") shapes = {{720, 1280}, {1080, 2400}, {1280, 720}};
        if (std::sscanf(word.c_str(), "%dx%d", &shape.width, &shape.height) == 2) shapes.push_back(shape);
        else if (LanguageOfTag(word) != DeviceLanguage::Unknown) pictured.push_back(LanguageOfTag(word));
        else EXPECT_TRUE(word == "all" || word == "languages" || word == "shapes") << "SCREENS: what is " << word << '?';
    }
    if (pictured.empty()) pictured = {DeviceLanguage::English};
    if (shapes.empty()) shapes = {{720, 1280}};
}

void ExpectTextsToFit(const Node& screen)
{
    for (const Text* text : screen.GetAllBelow<Text>())
    {
        const Vector2 room = text->GetNode().Size();
        if (text->IsActive() && text->Overflows())
            ADD_FAILURE() << fmt::format("{}: \"{}\" does not fit into {} by {} at size {}", text->GetNode().Path(), text->GetText(),
                                         room.x, room.y, text->ShownSize());
    }
}
