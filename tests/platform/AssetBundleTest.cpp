/*
 * Takes asset bundles from publishing to playing against the sandbox servers, and checks which
 * version ends up in use and that a failed download leaves the current one alone. Publish puts a
 * bundle on the server, FetchNewer asks the helper for it, and a later start or load shows what
 * was kept. One fixture goes through whole starts of the game, the other sets the static Storage
 * and Database by itself and calls the helper directly. Versions stay in the cache between steps,
 * so the blocks of a test depend on their order.
 */
#include "engine/store/Folders.h"
#include "game/levels/CurrentGameData.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "platform/asset_bundles/FirebaseBackends.h"
#include "tests/GameTest.h"
#include "tests/sandbox/SandboxTest.h"

namespace Q7NModule::AssetBundleManager
{

namespace
{

using namespace Engine;
using Paths = AssetBundleVersionHelper;
using Sandbox::Servers, Sandbox::Trouble;

const std::string master = "dataset/master";

// Repeated by hand, so it has to follow the shipped catalogue; the checks for a fallback compare
// with it.
constexpr int shipped = 4; // assets/AssetBundles.json

// An empty result stands for "nothing newer" as well as for "the download failed"; tests that need
// the difference look at the log or the requests too.
std::vector<std::string> FetchNewer() { return Await(AssetBundleHelper::InitializeAsync(AssetBundleHelper::Storage, false, {}, 5)); }

/// The shipped levels, with a note that tells the version.
void Publish(int version)
{
    const PackSource levels(Paths::GetLocalPath("Android", master));
    std::map<std::string, std::string> contents{{"note.txt", std::to_string(version)}};
    // The real levels go in so that the published bundle can be played; only the note, which the
    // shipped one lacks, tells them apart.
    for (const std::string& path : levels.List("")) contents[path] = *levels.Read(path);
    PackSource::Write(Ground::Folder() / "bundle", contents);
    Sandbox::Command::Run({"publish", master, std::to_string(version), Ground::Folder() / "bundle"});
}

struct AssetBundles : GameTest
{
    // Compares the version the helper claims with what is really loaded: for 5 the note reads "5",
    // for the shipped 4 there is no note and the text is empty.
    static void ExpectPlayable(int version)
    {
        EnterLevel(2);
        MakeMove();
        EXPECT_EQ(AssetBundleHelper::GetAssetBundleVersion(master), version);
        EXPECT_EQ(Resources::ReadText("note.txt"), version == shipped ? "" : std::to_string(version));
    }
};

TEST_F(AssetBundles, FiveReplacesTheShippedOneAndASixThatIsCutOffChangesNothing)
{
    PrepareCleared(1);
    Prepare([] { Publish(5); });
    Play([]
    {
        ExpectPlayable(shipped);
        // Has to stay ahead of the fetch below, which makes requests of its own.
        EXPECT_TRUE(Servers::Requests("/files").empty() && Servers::Requests("/database").empty()) << "the start is offline";
        DownloadInfo last;
        EXPECT_THAT(
            Await(AssetBundleHelper::InitializeAsync(AssetBundleHelper::Storage, false, [&](const DownloadInfo& info) { last = info; }, 5)),
            testing::ElementsAre(master));
        // The first half keeps the equality from passing on two zeros.
        EXPECT_TRUE(last.TotalByteCount > 0 && last.BytesTransferred == last.TotalByteCount);
        EXPECT_TRUE(FetchNewer().empty());
    });
    Prepare([] { Publish(6); });
    PlayAndKill([]
    {
        WaitForPage();
        for (const Trouble trouble : {Trouble::CutOff, Trouble::Stall, Trouble::Garbage})
        {
            Servers::Spoil("/files/download", trouble);
            EXPECT_TRUE(FetchNewer().empty());
        }
        EXPECT_TRUE(WasLogged("Download Failed...: dataset/master") && WasLogged("GetFileAsync() Operation Canceled!!"));
        // Unlike the spoiled downloads, this file is sent just as it was published, and 7 is
        // higher than 5, so only its content speaks against it.
        WriteFile(Ground::Folder() / "junk", "no bundle");
        Sandbox::Command::Run({"publish", master, "7", Ground::Folder() / "junk"});
        EXPECT_TRUE(FetchNewer().empty());
    });
    PlayAndKill([] { ExpectPlayable(5); });

    // Nine missing bytes spoil the cached 5. The next start falls back to 4 and the user version
    // reads 0, so the damaged file no longer counts as downloaded.
    Prepare([] { std::filesystem::resize_file(Paths::GetCachePath(master), std::filesystem::file_size(Paths::GetCachePath(master)) - 9); });
    PlayAndKill([]
    {
        ExpectPlayable(shipped);
        EXPECT_EQ(Paths::GetUserVersion(master), 0);
    });
}

struct BundleDelivery : SandboxTest
{
    // GoogleTest builds a fixture for each test, so a storage or database used by one test is not
    // carried into the next.
    BundleDelivery()
    {
        AssetBundleHelper::Storage = New<FirebaseStorage>();
        AssetBundleHelper::Database = New<FirebaseDatabase>();
    }
    static std::string Note(bool autoUnload)
    {
        const Ref<TextAsset> note = AssetBundleHelper::LoadAsset<TextAsset>(master, "note.txt", autoUnload);
        return note ? note->text : "none";
    }
};

TEST_F(BundleDelivery, WithoutACatalogueFromTheServerItStartsOffline)
{
    // A load before any initialization throws; after the offline start at the end of this test the
    // same call merely finds no asset.
    EXPECT_THROW(Note(false), NullReference);
    EXPECT_TRUE(FetchNewer().empty()); // nothing is published
    Publish(5);
    Servers::Spoil("/database", Trouble::Stall);
    const double start = Frame.RealTime;
    EXPECT_TRUE(Await(AssetBundleHelper::InitializeAsync(AssetBundleHelper::Storage, false, {}, 2.5f)).empty());
    // A stalled catalogue must not hold up the caller: with a limit of 2.5 the wait has to end
    // after 1.9 to 2.1 seconds.
    EXPECT_NEAR(Frame.RealTime - start, 2, 0.1);
    EXPECT_TRUE(Await(AssetBundleHelper::InitializeAsync(New<DummyStorage>(), false, {}, 5)).empty());
    Command::Run({"offline"});
    Play(1);
    EXPECT_TRUE(FetchNewer().empty());
    EXPECT_TRUE(Servers::Requests("/files").empty());
    EXPECT_EQ(Note(false), "none");
}

TEST_F(BundleDelivery, WhatIsPublishedAsATestReachesOnlyTesters)
{
    PackSource::Write(Ground::Folder() / "bundle", {{"note.txt", "nine"}});
    ASSERT_TRUE(Await(AssetBundleHelper::Storage->InitializeAsync({})));
    // The file goes up before the entry that announces it, so the entry does not point at
    // something missing.
    Await(
        AssetBundleHelper::Storage->UploadFile(Paths::GetRemotePath(master, "Android", 9), Ground::Folder() / "bundle", "application/zip"));
    ASSERT_TRUE(Await(AssetBundleHelper::Database->SetValueAsyncEditorOnly(Paths::GetRemoteVersionPath("Android", master),
                                                                           std::vector{AssetBundleVersion(9, "1.0")})));

    // The same entry yields nothing with false and one bundle with true, so this argument is what
    // lets test versions through.
    EXPECT_TRUE(FetchNewer().empty());
    EXPECT_EQ(Await(AssetBundleHelper::InitializeAsync(AssetBundleHelper::Storage, true, {}, 5)).size(), 1u);
    EXPECT_EQ(Note(true), "nine");
    AssetBundleHelper::RemoveCache();
    EXPECT_EQ(Note(false), "none");
    EXPECT_EQ(AssetBundleHelper::GetAssetBundleVersion(master), shipped);
}

TEST_F(BundleDelivery, ADamagedFileOfAShippedOneIsMissingAlone)
{
    const std::filesystem::path file = Ground::Folder() / "shipped";
    PackSource::Write(file, {{"1.bytes", "one"}, {"2.bytes", "two"}});
    std::filesystem::resize_file(file, std::filesystem::file_size(file) - 1);
    // The helper looks for names below its local folder, so the path is made relative to that
    // folder to reach the file made here.
    const std::string name = std::filesystem::relative(file, Paths::GetLocalPath("Android", ""));
    AssetBundleHelper::InitializeOffline();
    const auto sound = AssetBundleHelper::LoadAsset<TextAsset>(name, "1"), damaged = AssetBundleHelper::LoadAsset<TextAsset>(name, "2");
    EXPECT_EQ(sound ? sound->text : "none", "one");
    EXPECT_FALSE(damaged);
}

TEST_F(BundleDelivery, TheCataloguePicksWhatThisAppMayUse)
{
    Command::Run({"app-version", "1.5"});
    const auto catalog = ::Utility::SerializeHelper::Deserialize<AssetBundleVersionCatalog>(R"({"versionDict": {
        "a|b": [{"version": 1, "minAppVersion": "1.0"}, {"version": 2, "minAppVersion": "1.0", "isTestVersion": true},
                {"version": 3, "minAppVersion": "9.0"}, {"version": 4, "minAppVersion": "1.5.0"}],
        "tests": [{"version": 2, "minAppVersion": "1.0", "isTestVersion": true}],
        "early": [{"version": 8, "minAppVersion": "9.0"}],
        "odd": [{"version": 1, "minAppVersion": "1.0"}, {"version": 2, "minAppVersion": "one"}]}})");
    // The app is 1.5, so 3 is out of reach, and so is 4, because 1.5.0 ranks above 1.5. That
    // leaves 2 for testers and 1 for the others.
    EXPECT_EQ(catalog.GetHighestAvailableVersion("a/b", true), 2);
    EXPECT_EQ(catalog.GetHighestAvailableVersion("a/b", false), 1);
    EXPECT_EQ(catalog.GetHighestAvailableVersion("tests", false), 0);
    // An entry for app 9.0 is passed over in "a/b", where others fit, but is returned here, where
    // it is the only one.
    EXPECT_EQ(catalog.GetHighestAvailableVersion("early", false), 8);
    EXPECT_EQ(catalog.GetHighestAvailableVersion("absent", true), 0);
    EXPECT_THROW(catalog.GetHighestAvailableVersion("odd", true), std::invalid_argument);

    // A slash in a bundle name becomes a bar, since it would otherwise open a further level in the
    // remote path.
    EXPECT_EQ(Paths::GetRemotePath(master, "Android", 3), "Assets/AssetBundle/Android/dataset|master/ver_3");
    EXPECT_EQ(Paths::GetResourcePath("IPhonePlayer"), "AssetBundle/iOS/version");
    // The platform name stays as it is in the database, while the resource path above turns it
    // into iOS.
    EXPECT_EQ(Paths::GetRemoteVersionPath("IPhonePlayer", "a/b"), "version_data/IPhonePlayer/versionDict/a|b");
    EXPECT_THROW(Paths::GetLocalPath("Toaster", master), std::invalid_argument);
}

}

}
