/*
 * Checks how screens change their look with the theme, the season or the owner of a row. The tests
 * build nodes from inline templates, switch the theme or apply a season, and compare sprites,
 * styles and places with the template's values. DynamicThemeHelper::SetTheme reaches nodes that
 * already exist as well as those made later, while the season and row changers act when they are
 * called.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/resources/Styles.h"
#include "game/ui/spare/DynamicThemeInstantiater.h"
#include "game/ui/themes/DynamicResourceChanger.h"
#include "game/ui/themes/GlobalFontMaterialData.h"
#include "game/ui/themes/SeasonPassThemeChanger.h"

using namespace Engine;

namespace
{

// DynamicResourceChanger is a plain field and not a component, so it needs an owner. Naming it in
// DESCRIBE lets a template fill it through a nested changer element.
class OwnRow : public Component
{
    DESCRIBE(OwnRow, Component, changer)

public:
    DynamicResourceChanger changer;
};
REGISTER(OwnRow)

class Themes : public ScreenTest
{
protected:
    using Theme = DynamicThemeHelper::Theme;

    Ref<Node> Make(const char* xml)
    {
        const Ref<Node> node = Template::Read(xml, "themed")->Make(world);
        // Reading and making a template reports problems instead of stopping. Taking them here
        // makes a faulty template fail at once and not later as a puzzling look.
        EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
        return node;
    }
    // Compares the sprite objects and not their names. The node must have an Image, since the
    // result of Get is used unchecked.
    static bool Shows(const Node& node, const char* sprite) { return node.Get<Image>()->GetSprite().Get() == Sprite::Named(sprite).Get(); }
};

TEST_F(Themes, AChangerFollowsTheThemeAndFallsBackToHowItWasBuilt)
{
    const Ref<Node> node = Make(R"(<node size="10 10"><Image sprite="Coin"/><Text style="OnGreen"/><DynamicThemeChanger hideOnNormal="true">
        <drawInfos theme="HardLevel" sprite="Star" material="OnRed" setNativeSize="true" enableLocalPosition="true" localPosition="5 7"/>
        </DynamicThemeChanger></node>)");
    // Hidden from the start, because hideOnNormal is set and no special theme is on.
    EXPECT_FALSE(node->IsActiveSelf());

    DynamicThemeHelper::SetTheme(Theme::HardLevel);
    EXPECT_TRUE(node->IsActive() && Shows(*node, "Star"));
    EXPECT_EQ(node->Get<Text>()->Style(), "OnRed");
    // The node was built as 10 by 10; setNativeSize replaces that with the size of the new sprite,
    // Star.
    EXPECT_EQ(node->Size(), Sprite::Named("Star")->Size());
    EXPECT_EQ(node->LocalPosition(), Vector3(5, 7, 0));
    EXPECT_TRUE(Shows(*Template::Named("ThemedButton")->Make(world)->Find("Face"), "ButtonPurple")) << "one that is made later";

    // MiniGame has no drawInfos of its own, so the node is treated as under the normal theme:
    // hidden, with the Coin sprite and the OnGreen style it was built with. These must have been
    // remembered before HardLevel overwrote them.
    DynamicThemeHelper::SetTheme(Theme::MiniGame);
    EXPECT_TRUE(!node->IsActiveSelf() && Shows(*node, "Coin"));
    EXPECT_EQ(node->Get<Text>()->Style(), "OnGreen");
}

TEST_F(Themes, AnInstantiaterKeepsOnlyTheCurrentThemesObject)
{
    const Ref<Node> node =
        Make(R"(<node><DynamicThemeInstantiater root="." hardLevelTemplateName="ThemeEmblem" dailyEventTemplateName="Gift"/></node>)");
    // HardLevel comes twice to show that repeating a theme adds no second child. MiniGame and
    // Normal have no template in the XML, so the child of the theme before must go and nothing
    // replaces it.
    for (const auto& [theme, name] : {std::pair(Theme::HardLevel, "ThemeEmblem"), std::pair(Theme::HardLevel, "ThemeEmblem"),
                                      std::pair(Theme::MiniGame, ""), std::pair(Theme::DailyEvent, "Gift"), std::pair(Theme::Normal, "")})
    {
        DynamicThemeHelper::SetTheme(theme);
        Step();
        ASSERT_EQ(node->ChildCount(), *name ? 1 : 0);
        if (*name) EXPECT_EQ(node->Child(0).Name(), name);
    }
}

TEST_F(Themes, ASeasonRestylesItsScreen)
{
    using SeasonPass::SeasonPassTheme;
    // Picture has two Summer elements, one with a colour and one with a sprite, and both must
    // apply; what an element leaves out stays untouched. In this raw string the message holds a
    // backslash and an n, which the changer turns into a real line break.
    const Ref<Node> node = Make(R"(<node><SeasonPassThemeChanger>
        <imageComponents targetObject="Picture"><themeElements theme="Summer" color="#ff0000"/><themeElements theme="Summer" sprite="Star"/></imageComponents>
        <sceneObjectComponents targetObject="Words"><themeElements theme="Summer" isOn="false"/></sceneObjectComponents>
        <textComponents targetObject="Words"><themeElements theme="Summer" message="hot\ndays"/></textComponents>
        <rectTransformComponents targetObject="Picture"><themeElements theme="Summer" anchoredPosition="3 4"/></rectTransformComponents>
        </SeasonPassThemeChanger>
        <node name="Picture"><Image sprite="Coin"/></node><node name="Words"><Text style="PoetsenOne outline purple deep"/></node></node>)");
    auto& changer = *node->Get<CustomThemeChanger::SeasonPassCustomTheme::SeasonPassThemeChanger>();
    const Node& picture = *node->Find("Picture");
    const Text& words = *node->Find("Words")->Get<Text>();

    changer.Apply(SeasonPassTheme::Summer);
    EXPECT_TRUE(Shows(picture, "Star"));
    EXPECT_EQ(picture.Get<Image>()->GetColor(), Color(1, 0, 0, 1));
    EXPECT_EQ(picture.AnchoredPosition(), Vector3(3, 4, 0));
    EXPECT_FALSE(words.IsActive());
    EXPECT_EQ(words.GetText(), "hot\ndays");
    // No element asks for this: Summer itself swaps the purple outline for the blue one, and
    // Classic swaps it back. The sprite, in contrast, stays Star under Classic, which has no
    // elements.
    EXPECT_EQ(words.Style(), "PoetsenOne outline blue deep");

    changer.Apply(SeasonPassTheme::Classic);
    EXPECT_TRUE(Shows(picture, "Star")) << "a theme without elements changes nothing";
    EXPECT_EQ(words.Style(), "PoetsenOne outline purple deep");
}

TEST_F(Themes, ThePlayersOwnRowStandsOut)
{
    // The second sprite entry names no target and must be passed over without harm. A dot as
    // target means the node itself.
    const Ref<Node> node = Make(R"(<node><Image/><Text/><OwnRow><changer>
        <changeSpriteInfos targetImage="." spriteOnNormal="Card" spriteOnMyInfo="CardGreen"/><changeSpriteInfos spriteOnNormal="Card"/>
        <changeMaterialInfos targetText="." materialOnNormal="OnBlue" materialOnMyInfo="OnGreen"/></changer></OwnRow></node>)");
    // True comes first, so the second round also proves that a row can return to the normal look,
    // as a reused row has to.
    for (const bool isMine : {true, false})
    {
        node->Get<OwnRow>()->changer.SetDynamicResources(isMine);
        EXPECT_TRUE(Shows(*node, isMine ? "CardGreen" : "Card"));
        EXPECT_EQ(node->Get<Text>()->Style(), isMine ? "OnGreen" : "OnBlue");
    }
}

TEST_F(Themes, EveryOutlineHasItsStyle)
{
    // The cast walks the enum by number, so types above 11 are not covered until this bound is
    // raised.
    for (int type = 0; type <= 11; ++type)
        EXPECT_TRUE(Styles::Find(Data::GlobalFontMaterialData::Get(Data::GlobalFontMaterialData::Type(type)))) << type;
}

}
