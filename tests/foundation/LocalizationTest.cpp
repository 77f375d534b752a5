/*
 * Writes small string tables, templates and atlases, sets a device language and checks which
 * texts, fonts, materials and sprites come out, including the fallbacks for missing or damaged
 * input. Start sets the language before initializing the mediator, whose result depends on it and
 * on the language kept in the store. Where one logged message is checked before another, said is
 * searched directly first, because Said empties it.
 */
#include "engine/drawing/Image.h"
#include "engine/scene/Node.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
#include "foundation/caches/CacheHelpers.h"
#include "foundation/localization/LocalizationHelper.h"
#include "foundation/spare/Locale.h"
#include "game/app/LocalizationMediator.h"
#include "tests/foundation/FoundationTest.h"

using namespace Engine;
using namespace Q7NModule::Localization;
using namespace Q7NModule::ResourceCacheSystem;

struct LocalizationTest : FoundationTest
{
    void Start(DeviceLanguage device)
    {
        SetSystemLanguage(device);
        LocalizationMediator::Initialize();
    }
};

TEST_F(LocalizationTest, FollowsTheDeviceUntilALanguageIsChosen)
{
    Start(LanguageOfTag("ko_KR.UTF-8"));
    EXPECT_EQ(Localized("LEVEL_NUMBER", 12), "레벨 12");
    EXPECT_FALSE(Store::Main().HasKey("Q7NMODULE_LOCALIZATION_LANGUAGE"));

    // French falls back to English, and unlike the Korean start this stores the result, as number
    // 10.
    Start(LanguageOfTag("fr-FR"));
    EXPECT_EQ(Localized("Play"), "Play");
    EXPECT_EQ(Store::Main().GetInt("Q7NMODULE_LOCALIZATION_LANGUAGE"), 10);

    LocalizationMediator::ChangeLanguage(DeviceLanguage::Spanish);
    // The chosen Spanish is kept although the device now says Korean.
    Start(DeviceLanguage::Korean);
    EXPECT_EQ(Localized("Play"), "Jugar");
    LocalizationMediator::ChangeLanguage(DeviceLanguage::Russian);
    EXPECT_EQ(Store::Main().GetInt("SYSTEM_LOCALIZATION_LANGUAGE"), 30);
    EXPECT_EQ(Localized("Play"), "Play");
    // Languages are stored as numbers, so renumbering them would change what a saved setting
    // means.
    EXPECT_EQ(int(DeviceLanguage::Unknown), 43);
}

TEST_F(LocalizationTest, FallsBackAndSurvivesBadTables)
{
    // The row wide has three values for two languages: its Korean 2 is still read, but the rest of
    // this table is given up, so after is not found.
    WriteAsset("Localization/A.json", R"([{"key":"Language","values":["English","Korean"]}, {"key":"empty","values":["E",""]},
        {"key":"lines","values":["x","A\\nB[newline]C"]}, {"key":"wide","values":["1","2","3"]}, {"key":"after","values":["no","no"]}])");
    // The lower-case korean is not taken as a language, while 10 is read as English. So lower has
    // just its English text E, and the second English value for empty is reported and dropped.
    WriteAsset("Localization/B.json", R"([{"key":"Language","values":["korean","10"]}, {"key":"lower","values":["K","E"]},
        {"key":"empty","values":["","second"]}])");
    WriteAsset("Localization/Broken.json", "[{");
    Start(DeviceLanguage::Korean);
    EXPECT_NE(said.find("Localization/Broken.json"), said.npos);
    EXPECT_TRUE(Said("exception: stringKey: '[English, empty]'"));
    for (const auto& [key, text] : {std::pair{"empty", "E"}, {"lines", "A\nB\nC"}, {"wide", "2"}, {"lower", "E"}, {"after", "after"}})
        EXPECT_EQ(Localized(key), text);
    EXPECT_TRUE(Said("LocalizationString Not Found: after"));
    EXPECT_EQ(LocalizationHelper::GetString("after", "other"), "other");
    EXPECT_TRUE(Said("LocalizationString Not Found: after"));
    // TryGetString gives the stored text with its line break marks untouched, and does not fall
    // back to English.
    EXPECT_EQ(LocalizationHelper::TryGetString("lines"), "A\\nB[newline]C");
    EXPECT_FALSE(LocalizationHelper::TryGetString("lower"));
}

TEST_F(LocalizationTest, FillsWhatItCanOfADamagedText)
{
    // A number without an argument keeps its placeholder while the rest is still filled. A brace
    // that opens no valid placeholder is copied as it is, so the {1} after a broken {0 is still
    // found.
    for (const auto& [text, filled] : {std::pair{"{1} of {0:N0}", "a of 1,200"},
                                       {"{0} and {2}", "1200 and {2}"},
                                       {"{0 {1} {", "{0 a {"},
                                       {"} {name} {1}", "} {name} a"}})
        EXPECT_EQ(LocalizationHelper::Fill(text, {1200, "a"}), filled);
    EXPECT_TRUE(Said("{0} and {2}"));
}

TEST_F(LocalizationTest, WhatIsShownFollowsTheLanguage)
{
    WriteAsset("templates/Sign.xml", R"(<node><node name="Own"><Text key="Play"/></node>
        <node name="Beside"><Text/><LocalizationText textKey="Close"/></node>
        <node name="Kept"><Text text="3"/><LocalizationText textKey="__NONE__"/></node>
        <node name="Art"><Image sprite="txt_Sweet"/><LocalizationImage/></node></node>)");
    Start(DeviceLanguage::English);
    ResourcesCacheHelper::InitializeAsync().Start();
    const Ref<Node> world = Node::Create("World"), sign = Template::Named("Sign")->Make(world);
    const auto shown = [&](const char* name) { return sign->Find(name)->Get<Text>()->GetText(); };
    // Switched off, the node misses the change of language and keeps Close; switching it on again
    // brings Cerrar.
    sign->Find("Beside")->SetActive(false);
    LocalizationMediator::ChangeLanguage(DeviceLanguage::Spanish);
    EXPECT_EQ(shown("Own") + shown("Beside") + shown("Kept"), "JugarClose3");
    EXPECT_EQ(sign->Find("Art")->Get<Image>()->GetSprite()->Name(), "txt_Sweet_es");
    sign->Find("Beside")->SetActive(true);
    EXPECT_EQ(shown("Beside"), "Cerrar");
    world->DestroyNow();
}

TEST_F(LocalizationTest, FindsFontsAndMaterialsByNameOrThroughTheTables)
{
    // F and M reach their font and material through the table, Light has no row and is found by
    // its own name, and a blank value gives no material.
    WriteAsset("Localization/A.json", R"([{"key":"Language","values":["English"]}, {"key":"F","values":["Default"]},
        {"key":"M","values":["Grey"]}, {"key":"blank","values":[" "]}])");
    WriteAsset("Localization/A.materials", R"({"materials":["Grey"]})");
    WriteAsset("Localization/B.materialinfo", R"({"materials":["Light"]})");
    SetSystemLanguage(DeviceLanguage::English);
    LocalizationHelper::SetManager(New<LoadAllLocalizationManager>());
    LocalizationHelper::Initialize();
    EXPECT_EQ(LocalizationHelper::GetFont("F").Get(), Font::Default().Get());
    EXPECT_EQ(LocalizationHelper::GetMaterial("M")->Name(), "Grey");
    EXPECT_EQ(LocalizationHelper::GetMaterial("Light")->Name(), "Light");
    EXPECT_FALSE(LocalizationHelper::GetMaterial("blank"));
}

TEST_F(LocalizationTest, AMissingFontIsSaidOnceAndAnotherWritesForIt)
{
    for (const bool isFirst : {true, false})
    {
        std::vector<Font::Placed> placed;
        Font::Named("Lost")->Shape("Hi", placed);
        EXPECT_EQ(placed.size(), 2u);
        EXPECT_EQ(Said("there is no font Lost"), isFirst);
    }
}

TEST_F(LocalizationTest, SpritesComeFromTheFirstAtlasAndGoWithIt)
{
    const auto spriteCalled = [](const char* name)
    {
        const Ref<Sprite> sprite = New<Sprite>();
        sprite->SetName(name);
        return sprite;
    };
    const Ref<Sprite> first = spriteCalled("x"), second = spriteCalled("x");
    const auto a = New<SpriteAtlas>("A", std::vector{first}), b = New<SpriteAtlas>("B", std::vector{second});
    const auto list = New<SpriteCacheScriptable>();
    // Both atlases hold a sprite x and the order here decides: the one from a wins, and once a is
    // removed the one from b shows through.
    list->atlases = {a, b};
    ASSERT_TRUE(SpriteCacheHelper::InitializeManually({list}));
    EXPECT_FALSE(SpriteCacheHelper::InitializeManually({list, list})) << "and the earlier cache stays";
    EXPECT_EQ(SpriteCacheHelper::Get("x").Get(), first.Get());
    SpriteCacheHelper::RemoveSpriteAtlasDynamically(a);
    EXPECT_EQ(SpriteCacheHelper::Get("x").Get(), second.Get());
    SpriteCacheHelper::RemoveSpriteAtlasDynamically(b);
    EXPECT_FALSE(SpriteCacheHelper::Get("x"));
    EXPECT_TRUE(Said("CANNOT FIND SPRITE: x"));
}

TEST_F(LocalizationTest, TheOlderTableTakesItsLastLineForAnotherLocale)
{
    using namespace Q7NModule::Core;
    SetSystemLanguage(DeviceLanguage::Swedish);
    // Swedish has no line, so the last one, DE, is used. Its quoted field holds a comma and a
    // doubled quote, and it has no value for b, so the key itself comes back and the miss is
    // logged.
    WriteAsset("StringTable.csv", "id,a,b\nEN,one,two\nDE,\"ei,\"\"ns\"\n");
    EXPECT_EQ(Locale::GetString("a"), "ei,\"ns");
    EXPECT_EQ(Locale::GetString("b"), "b");
    EXPECT_NE(said.find("stringTable [platformCommonText] not found"), said.npos);
    EXPECT_TRUE(Said("Miss match Locale String Table : b"));
    LocaleString text;
    text.Set("SE", "hej");
    EXPECT_EQ(text.ToString(), "hej");
}
