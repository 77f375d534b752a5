/*
 * Checks the player's profile: the catalogue of pictures and frames, choosing and saving a look,
 * the name that is asked for first, and how other players are shown. Most tests open the profile
 * from the lobby, change something in the edit popup and compare the sprites drawn in several
 * places with what UserProfileHelper reports. A choice in the edit popup is a draft until Save is
 * tapped.
 */
#include "engine/interface/InputField.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/profile/UserProfileViewPopup.h"
#include "game/ui/PopupUtility.h"
#include "platform/common_db/CommonDBPrefs.h"
#include "sandbox/Settings.h"
#include "tests/GameTest.h"
#include "ui_framework/widgets/TableView.h"

using namespace Engine;
using Custom::UserProfile::UserProfileHelper, Custom::UserProfile::UserProfileInfo;

namespace
{

class Profiles : public GameTest
{
protected:
    // Answers at once with a blank when the node is not shown, instead of waiting for it.
    static std::string SpriteOf(std::string_view name) { return IsShown(name) ? Find(name)->Get<Image>()->GetSprite()->Name() : ""; }

    // Taps a cell by its index in the catalogue. The cell must have been made, since the list item
    // is used without a check; a drag that ends where it starts serves as the tap.
    static void TapCell(std::string_view grid, int index)
    {
        WaitUntil([] { return CanTap("UserProfileEditPopup/Close"); });
        const Vector2 place = OnScreen(*WaitFor(grid).Get<Q7NModule::UI::Extensions::TableView>()->GetListItem(index)->Find("Picture"));
        Drag(place, place, 1);
    }
    static void OpenOwn() // he is asked for a name first
    {
        Tap("ProfileTopUI/Look");
        WaitFor("InputNamePopup").GetBelow<InputField>()->SetValue("Ann");
        Tap("InputNamePopup/Ok");
    }
    // Reads the button's own state, so a popup or lock that merely covers it does not count.
    static bool CanSave() { return WaitFor("UserProfileEditPopup/Save").Get<Button>()->IsInteractableSelf(); }
};

TEST_F(Profiles, TheCatalogueIsNumberedFromZeroAndDrawn)
{
    const auto data = Custom::UserProfile::UserProfileResourcesData::Instance();
    // Ids have to equal positions, without gaps or repeats: the entry at index 3 must have id 3. A
    // new picture therefore belongs at the end of its list.
    for (const auto& list : {data->IconSprites, data->FrameSprites})
        for (size_t i = 0; i < list.size(); ++i) EXPECT_TRUE(list[i].Id == int(i) && Sprite::Exists(list[i].Sprite)) << list[i].Sprite;
}

TEST_F(Profiles, AGapInTheCatalogueLeavesOnlyItsCellEmpty)
{
    PrepareCleared(9);
    Play([]
    {
        WaitForLobby();
        // Done before the edit popup opens, so that its grid is built with no entry of id 1.
        Custom::UserProfile::UserProfileResourcesData::Instance()->IconSprites[1].Id = 99;
        OpenOwn();
        Tap("UserProfileViewPopup/Edit");
        TapCell("Photos", 2);
        EXPECT_TRUE(CanSave());
        EXPECT_TRUE(WasLogged("icon data is null"));
        const auto& grid = *WaitFor("Photos").Get<Q7NModule::UI::Extensions::TableView>();
        EXPECT_FALSE(grid.GetListItem(1));
        // Cells 2 and 5 stand in the same column, as in rows of three (2 % 3 = 5 % 3 = 2), even
        // with cell 1 missing.
        EXPECT_EQ(grid.GetListItem(2)->AnchoredPosition().x, grid.GetListItem(5)->AnchoredPosition().x);
    });
}

TEST_F(Profiles, AChoiceCountsOnceItIsSavedAndShowsEverywhere)
{
    PrepareCleared(9);
    // The run is killed at its end, so the look found at the next start must have been stored by
    // Save itself.
    const int frame = PlayAndKill([]
    {
        WaitForLobby();
        const UserProfileInfo first = UserProfileHelper::GetUserProfileInfo();
        // Until a picture is chosen the id is -1.
        EXPECT_EQ(first.IconId, -1);
        OpenOwn();
        EXPECT_EQ(TextOf("UserProfileViewPopup/Level/Count"), "9");
        Tap("UserProfileViewPopup/Edit");
        TapCell("Photos", 1);
        EXPECT_TRUE(CanSave());
        EXPECT_FALSE(CanTap("UserProfileEditPopup/Look")); // it would click, and lead nowhere
        // Closed without saving, the chosen picture must be forgotten, although Save was already
        // offered.
        Tap("UserProfileEditPopup/Close");
        Tap("UserProfileViewPopup/Edit");
        EXPECT_EQ(UserProfileHelper::GetUserProfileInfo(), first);

        // Nine levels are cleared, so he stands at level 10: picture 7, of level 15, is refused
        // with a message, while picture 6 can be taken.
        TapCell("Photos", 7);
        EXPECT_EQ(TextOf("UserProfileEditPopup/Message"), "Unlocks at level 15");
        EXPECT_FALSE(CanSave());
        TapCell("Photos", 6); // of level 10, which he has just come to
        Wait(0.3);
        Shoot("lobby/profile_pictures");
        Tap("FrameTab");
        EXPECT_FALSE(IsShown("ToastMessageAnim"));
        EXPECT_EQ(SpriteOf("Frames/Content/UserProfileFrameItem/Below"), "ProfileChick") << "a frame shows around the picture just chosen";
        // Picks a frame he does not have yet, 3 if his is 2 and otherwise 2, so that the choice is
        // a real change.
        const int frame = first.FrameId == 2 ? 3 : 2;
        TapCell("Frames", frame);
        Tap("UserProfileEditPopup/Save");
        Wait(0.3);
        Shoot("lobby/profile_frames");
        EXPECT_FALSE(CanSave());
        EXPECT_EQ(SpriteOf("UserProfileViewPopup/Look/Picture"), "ProfileChick");
        EXPECT_EQ(SpriteOf("ProfileTopUI/Look/Picture"), "ProfileChick");
        return frame;
    });
    Play([&]
    {
        WaitForLobby();
        WaitFor("ProfileTopUI/Look/Picture");
        EXPECT_EQ(UserProfileHelper::GetUserProfileInfo(), (UserProfileInfo{6, frame}));
    });
}

TEST_F(Profiles, WithoutANameThereIsNone)
{
    PrepareCleared(9);
    Play([]
    {
        WaitForLobby();
        Tap("ProfileTopUI/Look");
        WaitFor("InputNamePopup");
        Wait(0.5);
        // The back key must not get round the question for a name. When code closes the popup
        // instead, the profile must not open either.
        PressBack();
        Wait(0.5);
        EXPECT_TRUE(IsShown("InputNamePopup"));
        PopupUtility::CloseAll();
        WaitForLobby();
        EXPECT_FALSE(IsShown("UserProfileViewPopup"));
    });
}

TEST_F(Profiles, AnothersLookIsNeitherDrawnByLotNorMineToChange)
{
    PrepareCleared(5);
    Play([]
    {
        using Q7NPlatform::CommonDB::CommonDBData;
        WaitForLobby();
        // Data without a profile, or no data at all, gives the fixed look {-1, 0}. The other one
        // has a picture, 3, and a frame number that leads to no frame being drawn.
        CommonDBData bare, newer = CommonDBData::Create({{"UserProfileIcon", 3}, {"UserProfileFrame", 999}}, {}, {});
        EXPECT_EQ(UserProfileHelper::GetUserProfileInfo(nullptr), (UserProfileInfo{-1, 0}));
        EXPECT_EQ(UserProfileHelper::GetUserProfileInfo(&bare), (UserProfileInfo{-1, 0}));

        PopupUtility::Show<Custom::UserProfile::UserProfileViewPopup>({UserProfileHelper::GetUserProfileInfo(&newer), "", "Ada"});
        WaitFor("UserProfileViewPopup");
        // Changes the player's own look while the other's popup is open; the popup must go on
        // showing the picture of the data it was given.
        UserProfileHelper::SetUserProfile(0, 0);
        EXPECT_EQ(SpriteOf("UserProfileViewPopup/Look/Picture"), "ProfileFrog");
        EXPECT_FALSE(IsShown("UserProfileViewPopup/Look/Frame"));
        EXPECT_FALSE(IsShown("UserProfileViewPopup/Edit"));
    });
}

TEST_F(Profiles, AnUpdateFromAnOldVersionTellsOfTheLeaderboardAndPointsAtTheButton)
{
    // Set before any progress is made, so that the save belongs to the old version. Each later
    // version is set at the end of a run and takes effect at the next start.
    Sandbox::Settings::Set("app-version", "24.0328.00");
    PrepareCleared(5);
    Play([] { WaitForLobby(), Sandbox::Settings::Set("app-version", "24.0404.00"); });
    Play([]
    {
        Tap("LeaderboardChangePopup/Ok");
        WaitFor("UITutorialPopup");
        Wait(1);
        Shoot("lobby/profile_lesson");
        // Opens the profile through the button that the lesson points at, which has to end the
        // lesson.
        OpenOwn();
        EXPECT_FALSE(IsShown("UITutorialPopup"));
        Tap("UserProfileViewPopup/Close");
        WaitForLobby();
        Sandbox::Settings::Set("app-version", "24.1201.00");
    });
    // One more update must bring neither the popup nor the lesson again.
    Play([] { WaitForLobby(); });
}

}
