/*
 * Builds five named screen templates at three screen sizes and checks that their texts can be read
 * in the supported languages. The parameter pair is the width and height, set before anything is
 * built and used again as the bounds for text positions. A screen is built once and then switched
 * from language to language in place, so the texts must also follow a change while they are shown.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/scene/Template.h"
#include "game/app/LocalizationMediator.h"
#include "tools/toolkit/SceneCameras.h"

using namespace Engine;

namespace
{

class Kit : public ScreenTest, public testing::WithParamInterface<std::pair<int, int>>
{
protected:
    void ExpectReadable(const Node& screen) const
    {
        const Rect glass{0, 0, float(GetParam().first), float(GetParam().second)};
        for (const Text* text : screen.GetAllBelow<Text>())
        {
            EXPECT_FALSE(text->Overflows()) << text->GetNode().Path() << ": " << text->GetText();
            EXPECT_TRUE(glass.Contains(camera.WorldToScreen(text->GetNode().Position()))) << text->GetNode().Path();
        }
    }
};

// Drawing is slow, so the pictures are made only on request: see docs/look.md.
TEST_P(Kit, SheetAndModelsHoldEveryLanguage)
{
    const auto [width, height] = GetParam();
    // The mere presence of the variable counts, so a value of "0" turns the pictures on as well.
    const bool wantsPictures = std::getenv("MARZIPAN_KIT_PICTURES");
    Screen::SetSize({float(width), float(height)});
    if (wantsPictures) ASSERT_TRUE(Window::Open({.width = width, .height = height, .isOffscreen = true}));
    LocalizationMediator::Initialize();
    Template::Read(R"(<node><Canvas sortingLayer="Default"/><node scale="1.8"><Image sprite="Meadow"/></node><node use="Curtain"/></node>)",
                   "behind")
        ->Make(world);
    for (const char* name : {"KitSheet", "ToolkitSheet", "ModelOffer", "ModelReward", "ModelList"})
    {
        const Ref<Node> screen = Template::Named(name)->Make(world);
        Step(100);
        if (auto* const photographer = screen->GetBelow<Toolkit::RenderTextureCamera>(); photographer && wantsPictures)
        {
            Image& snapshot = *screen->FindBelow("Snapshot")->Get<Image>();
            snapshot.SetSprite(Sprite::Create(photographer->BuildTexture2D()));
            snapshot.SetColor({});
        }
        for (const DeviceLanguage language : LocalizationMediator::SupportedLanguages())
        {
            LocalizationMediator::ChangeLanguage(language);
            // The new language gets one frame to settle before the texts are judged.
            Step();
            ExpectReadable(*screen);
            // The width alone tells the sizes apart here, so two sizes of equal width would write
            // to the same name.
            if (wantsPictures) Shoot(fmt::format("{}_{}_{}", name, width, NameOf(language)));
        }
        screen->DestroyNow();
    }
}
INSTANTIATE_TEST_SUITE_P(Screens, Kit, testing::Values(std::pair(720, 1280), std::pair(1080, 2400), std::pair(1280, 720)));

}
