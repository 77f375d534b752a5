/*
 * Fixes the exact text of a cloud record and of the form that carries it, since other devices and
 * the service must read both. It also feeds the inputs kept from fuzzing through the same target
 * again.
 */
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "game/data/SyncDataContainer.h"
#include "platform/cloud_save/Backend.h"
#include "platform/cloud_save/ObjectExt.h"

extern "C" int FuzzCloud(const uint8_t* data, size_t size);

using namespace Engine;
using namespace Q7NPlatform::Lustrane;

namespace
{

TEST(CloudRecord, IsWrittenAsOtherDevicesReadIt)
{
    using DataSync::DataType;
    Store& store = Store::Main();
    store.SetInt("twice", 1);
    store.SetFloat("float", 2);
    store.SetString("text", "a\"b");

    const auto record = New<DataSync::SyncDataContainer>();
    record->Key = record->ConverterKey = "z3_userdata";
    record->Index = -1;
    record->syncTime = "2024-03-05 10:20:30";
    record->levelIndex = 40;
    EXPECT_TRUE(record->AddSyncData("twice", DataType::Int));
    record->AddSyncData("float", DataType::Float);
    record->AddSyncData("text", DataType::JsonObject);
    store.SetInt("twice", 7);
    // AddSyncData reads the store at the time of the call. Adding a key again replaces its entry
    // and moves it to the end: "twice" comes last, with 7 and not 1.
    record->AddSyncData("twice", DataType::Bool);
    EXPECT_FALSE(record->AddSyncData("never stored", DataType::Int));
    EXPECT_FALSE(record->AddSyncData("text", DataType(3)));

    EXPECT_EQ(record->ToJsonStr(),
              R"({"syncTime":"2024-03-05 10:20:30","levelIndex":40,"coinCount":0,"walletData":null,"playerPrefsData":[)"
              R"({"type":1,"key":"float","value":2.0},{"type":2,"key":"text","value":"a\"b"},)"
              R"({"type":0,"key":"twice","value":7}],"Key":"z3_userdata","ConverterKey":"z3_userdata","Index":-1})");
}

TEST(CloudRecord, TravelsInAForm)
{
    UpdateDataParam param{.deviceId = "dev 1"};
    EXPECT_EQ(ObjectExt::ToUriString(ToJson(param)), "deviceId=dev+1");
    param.maps["z3_userdata"] = R"({"stage":12})";
    // Brackets of nested names stay plain, values are escaped byte by byte in small hex letters, a
    // space becomes "+", and null is left out.
    param.maps["z3_userdata@3"] = "&=+é(*)";
    EXPECT_EQ(ObjectExt::ToUriString(ToJson(param)),
              "deviceId=dev+1&maps[z3_userdata]=%7b%22stage%22%3a12%7d&maps[z3_userdata@3]=%26%3d%2b%c3%a9(*)");
    EXPECT_EQ(ObjectExt::ToUriString(ParseJson(R"({"none":null,"list":[{"name":true},1.5]})")), "list[0][name]=True&list[1]=1.5");
}

TEST(CloudRecord, WhatTheFuzzerFoundIsReadOrRefused)
{
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(Folders::Assets().parent_path() / "tests/fuzz/cloud"))
    {
        const std::string bytes = ReadFile(entry.path());
        // Nothing is compared: a crash is the failure. The count below keeps a missing set of
        // inputs from passing.
        FuzzCloud(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        ++count;
    }
    EXPECT_GT(count, 3);
}

}
