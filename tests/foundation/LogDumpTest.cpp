/*
 * Drives the log upload helper through capture, trimming and upload, over small implementations of
 * the address, storage and writer that it is built from. The writer yields two fixed lines, the
 * storage keeps every path it is offered, and the address points at a loopback server, so what is
 * checked is the handling of files in the log folder. A start that has to wait for permission is
 * taken up as frames are stepped, and answers to uploads arrive while the program is stepped, so
 * the tests do both by hand.
 */
#include "tests/foundation/FoundationTest.h"

#include "engine/core/Program.h"
#include "foundation/logging/Compressor.h"
#include "foundation/logging/LogFileUploadHelper.h"
#include "tests/engine/net/LoopbackServer.h"

#include <mutex>

using namespace Engine;
using namespace Q7NPlatform::LogFileUploader;

namespace
{

struct Address final : IAddressData
{
    std::string url;
    std::string GetURL() const override { return url; }
    std::string GetRepoId() const override { return "r"; }
    std::string GetTalvorId() const override { return "u7"; }
};

struct Writer final : LogWriterBase
{
    bool isAllowed = true;
    std::vector<std::string> lines;
    void StartToWrite() override { lines = {"one", "two"}; }
    void StopWriting() override {}
    // Handing the lines over empties them, so a second call without a new StartToWrite gives
    // nothing and no line lands in two dumps.
    std::vector<std::string> GetTargetLogData() override { return std::exchange(lines, {}); }
    bool IsValid() const override { return isAllowed; }
};

struct Storage final : LogStorageBase
{
    std::vector<std::filesystem::path> SelectLogFiles(std::vector<std::filesystem::path> paths) override { return paths; }
};

struct LogDumps : FoundationTest
{
    Ref<Address> address = New<Address>();
    Ref<Storage> storage = New<Storage>();
    Ref<Writer> writer = New<Writer>();
    Ref<LogFileUploadHelper> helper = New<LogFileUploadHelper>(address, storage, writer);

    int Count() const { return int(storage->GetLogFileInfos().size()); }
};

TEST_F(LogDumps, CaptureBeginsWhenItMayAndEndsInAFile)
{
    writer->isAllowed = false;
    helper->StartLogging();
    helper->StartLogging();
    helper->StopLogging(); // ends the start that was pending
    writer->isAllowed = true;
    Frame.Step(6);
    EXPECT_FALSE(helper->IsLogging());
    writer->isAllowed = false;
    helper->StartLogging();
    writer->isAllowed = true;
    // After three frames with permission the start still waits, and after six it has been taken
    // up. The earlier test of a cancelled start therefore steps six frames too: fewer would prove
    // nothing.
    Frame.Step(3);
    EXPECT_FALSE(helper->IsLogging());
    Frame.Step(3);
    EXPECT_TRUE(helper->IsLogging());
    EXPECT_EQ(Count(), 0);
    helper->StopLogging();
    helper->StopLogging();
    ASSERT_EQ(Count(), 1);
    const std::filesystem::path dump = storage->GetLogFileInfos()[0];
    // The lines are joined by a line feed with none at the end, and the content is gzip although
    // the name ends in .zip.
    EXPECT_EQ(Q7NPlatform::GZipCompressor::Compressor::DecompressFromBytes(ReadFile(dump)), "one\ntwo");
    EXPECT_TRUE(dump.filename().string().starts_with("r_u7_20"));
    // The stamp changes with the clock, so the length is compared: 5 characters of prefix, 14
    // digits, 3 for the signed offset and 4 for the ending make 26.
    EXPECT_EQ(dump.filename().string().size(), std::string_view("r_u7_20240102030509+09.zip").size());
}

TEST_F(LogDumps, TheOldestGoWhenThereAreTooMany)
{
    for (int i = 0; i < 5; ++i) WriteFile(LogStorageBase::Folder() / fmt::format("r_u7_{}.zip", i), "");
    WriteFile(LogStorageBase::Folder() / "other.txt", "");
    using namespace std::chrono_literals;
    // File 0 becomes the newest although its name sorts first. That 0, 3 and 4 remain, and not 2,
    // 3 and 4, shows that age goes by write time.
    last_write_time(LogStorageBase::Folder() / "r_u7_0.zip", std::filesystem::file_time_type::clock::now() + 1s); // one o'clock, after noon
    helper->SetMaxFileCount(3);
    helper->StopLogging();
    std::set<std::string> names;
    for (const auto& path : helper->GetAllLogFilePaths()) names.insert(path.filename().string());
    EXPECT_EQ(names, (std::set<std::string>{"r_u7_0.zip", "r_u7_3.zip", "r_u7_4.zip"}));
    helper->ClearAllLogFiles();
    EXPECT_EQ(Count(), 0);
}

TEST_F(LogDumps, EachFileIsUploadedAndTellsItsEnd)
{
    std::mutex mutex;
    std::string bodies;
    LoopbackServer server([&](const LoopbackServer::Request& request)
    {
        std::lock_guard lock(mutex);
        bodies += request.body;
        return LoopbackServer::Answer{.status = request.body.find("r_bad_") != std::string::npos ? 500 : 200};
    });
    address->url = server.Url("/dumps");
    std::string results;
    // Gathers result numbers and error texts in one string and steps the program until it is at
    // least as long as expected, or 2000 rounds have passed. With 0 the loop does not run, so just
    // what is reported during the call itself is seen.
    const auto dispatch = [&](size_t expected)
    {
        results.clear();
        helper->DispatchLog([&](UploadResult result, const std::filesystem::path&) { results += std::to_string(int(result)); },
                            [&](const std::string& error) { results += " " + error; });
        for (int i = 0; i < 2000 && results.size() < expected; ++i)
        {
            Program::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return results;
    };
    EXPECT_EQ(dispatch(0), ""); // nothing there

    helper->StartLogging();
    EXPECT_EQ(dispatch(1), "1"); // what was captured until now went out, and capture goes on
    EXPECT_TRUE(helper->IsLogging());
    // If the file part is missing, find gives npos, the largest value, and file < user fails as
    // well.
    const size_t file = bodies.find("name=\"file\"; filename=\"r_u7_"), user = bodies.find("name=\"username\"\r\n\r\nu7\r\n");
    EXPECT_TRUE(file < user && user != std::string::npos && bodies.find("Content-Type: application/zip") != std::string::npos);

    helper->ClearAllLogFiles();
    writer->Stop();
    helper->ClearAllLogFiles();
    WriteFile(LogStorageBase::Folder() / "r_bad_1.zip", "");
    WriteFile(LogStorageBase::Folder() / "nameless.zip", ""); // names no user: not sent
    // The expected length is that of the whole text: one digit, a blank and the 12 characters of
    // the status line make 14.
    EXPECT_EQ(dispatch(14), "3 HTTP/1.1 500");
    EXPECT_TRUE(Said("nameless.zip names no user"));
}

}
