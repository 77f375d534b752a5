// The shipped levels on the play page. BOARDS=41-60 opens those, and leaves them as build/pictures/boards_41-60.png. SET names another book
// than the map's, such as 001_DAILY/001_SEASON.

#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"

#include "tools/levels/LevelBook.h"

namespace Custom
{

using BoardPictures = PlayedLevelTest;

TEST_F(BoardPictures, ALevelOpensWithAMoveToMake)
{
    const char* const asked = std::getenv("BOARDS");
    int first = 39, last = 40;
    if (asked && std::sscanf(asked, "%d-%d", &first, &last) == 1) last = first;
    const int shrink = last - first < 4 ? 1 : last - first < 20 ? 2 : 4;

    const char* const set = std::getenv("SET");
    const LevelBook book = LevelBook::Read("assets", set ? set : "");
    ContactSheet sheet((720 / shrink + 2) * (shrink == 4 ? 20 : 5));
    for (const auto& [number, page] : book.Pages())
    {
        if (number < first || number > last) continue;
        SCOPED_TRACE(number);
        Random::SetSeed(5);
        PageManager::Change<PlayPage>(Level(page.sketch, number));
        ASSERT_TRUE(Until([this]
        {
            if (!PopupUtility::IsNoPopup()) PopupUtility::CloseAll(); // a new booster's
            return PageManager::CurrentPage() && IsPlayersTurn();
        }));
        EXPECT_TRUE(Game().GetBestInteraction());
        if (asked) sheet.AddFrame({0, 200, 720, 1080}, shrink);
        PageManager::Clear();
        Step(3);
    }
    if (asked) sheet.Save(fmt::format("boards_{}", asked));
}

}
