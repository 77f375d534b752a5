/*
 * Checks the recorders that keep values under text keys, in the player's store, in memory or
 * behind a cache, as well as the documents and the single record built on them. The tests write
 * through a recorder and look into Store::Main directly, or the other way round, to pin down both
 * the stored form and what is read back. A value that cannot be read as the type asked for gives
 * the caller's fallback and a message, not a failure.
 */
#include "tests/foundation/FoundationTest.h"

#include "foundation/logging/Debugger.h"
#include "foundation/records/DocumentJsonSerializer.h"
#include "foundation/records/MemoryRecorder.h"
#include "foundation/spare/RecordBase.h"

using namespace Engine;
using namespace Q7NModule::Recorder;

namespace
{

struct Reward
{
    std::string item;
    // The default is 1 and not 0, so a record that was never stored can be told from a zeroed one.
    int amount = 1;
    DESCRIBE_RECORD(Reward, item, amount)
};

struct Records : FoundationTest
{
    Store& store = Store::Main();
    Ref<PlayerPrefsRecorder> recorder = New<PlayerPrefsRecorder>();
};

TEST_F(Records, EachKindLiesInTheStoreInItsOwnForm)
{
    const DateTime date(2024, 3, 5, 7, 8, 9);
    recorder->Set("int", 5);
    recorder->Set("bool", true);
    recorder->Set("float", 0.5f);
    recorder->Set("text", "abc");
    // The half second is lost: the store keeps whole seconds, and reading gives the date without
    // it.
    recorder->Set("date", date.AddMilliseconds(500));
    // Too large for 32 bits, so a long is kept as text and not with the integers.
    recorder->Set("long", int64_t(5'000'000'000));
    recorder->Set("record", Reward{"coin", 3});
    EXPECT_EQ(store.GetInt("int"), 5);
    EXPECT_EQ(store.GetInt("bool"), 1);
    EXPECT_EQ(store.GetFloat("float"), 0.5f);
    EXPECT_EQ(store.GetString("text"), "abc");
    EXPECT_EQ(store.GetString("date"), "2024-03-05 07:08:09");
    EXPECT_EQ(store.GetString("long"), "5000000000");
    EXPECT_EQ(store.GetString("record"), R"({"item":"coin","amount":3})");

    EXPECT_EQ(recorder->Get("date", DateTime()), date);
    EXPECT_EQ(recorder->Get("long", int64_t(0)), 5'000'000'000);
    EXPECT_EQ(recorder->Get<Reward>("record").amount, 3);
    EXPECT_EQ(recorder->Get("text", "else"), "abc");
    EXPECT_EQ(recorder->Get("none", 7), 7);
    store.SetInt("bool", 2);
    // The 2 reads as false although the fallback is true, so not every number other than 0 counts
    // as true.
    EXPECT_FALSE(recorder->Get("bool", true));
    EXPECT_EQ(recorder->Get("text", date), date);
    EXPECT_TRUE(Said("PlayerPrefsRecorder.Get: Invalid Type. Engine::DateTime"));
    EXPECT_FALSE(recorder->Set("object", Ref<Object>()));
}

TEST_F(Records, ADocumentKnowsItsKeys)
{
    recorder->Set("other", 1);
    {
        // This document ends with the block, so the one below has to learn the version and the
        // keys from the store.
        const auto document = New<PlayerPrefsDocument>("P");
        document->SaveAll();
        document->SaveAll();
        EXPECT_EQ(store.GetInt("PPlayerPrefsDocument_Version"), 2);
        EXPECT_EQ(store.GetString("PPlayerPrefsDocument_Keys"), R"(["PPlayerPrefsDocument_Version","PPlayerPrefsDocument_Keys"])");
    }
    const auto document = New<PlayerPrefsDocument>("P");
    document->Set("a", "5 coins");
    document->Set("b", 0.5f);
    // The two keys of the document itself, found in the store, and the two just set.
    EXPECT_EQ(document->GetKeys().size(), 4u);
    EXPECT_EQ(DocumentJsonSerializer::Serialize(*document),
              R"({"PPlayerPrefsDocument_Version":2,"PPlayerPrefsDocument_Keys":["PPlayerPrefsDocument_Version",)"
              R"("PPlayerPrefsDocument_Keys"],"a":"5 coins","b":0.5})");
    document->DeleteAll();
    // "other" was written past the document and is not in its list, so it stays.
    EXPECT_TRUE(!store.HasKey("a") && !store.HasKey("PPlayerPrefsDocument_Keys") && store.HasKey("other"));
}

TEST_F(Records, MemoryServesNumbersFromWhatHoldsThem)
{
    MemoryRecorder memory;
    memory.Set("long", int64_t(7));
    memory.Set("digits", "12");
    memory.Set("text", "abc");
    EXPECT_EQ(memory.Get("long", 0), 7);
    EXPECT_EQ(memory.Get("digits", 0.f), 12.f);
    EXPECT_EQ(memory.Get("text", 5), 5);
    EXPECT_TRUE(Said("MemoryRecorder.Get: Invalid Type: text, "));
    // The 7 is not turned into a bool. The true is the fallback, as the message on the next line
    // confirms.
    EXPECT_TRUE(memory.Get("long", true));
    EXPECT_TRUE(Said("MemoryRecorder.Get: Invalid Type: long, "));

    const auto document = DocumentJsonSerializer::Deserialize<MemoryDocument>(R"({"a":1,"b":"x","c":true,"d":{"item":"coin"}})");
    EXPECT_TRUE(document->Get("a", 0) == 1 && document->Get("b", "") == "x" && document->Get("c", false));
    EXPECT_EQ(document->Get<Reward>("d").item, "coin");
    document->SaveAll();
    EXPECT_EQ(DocumentJsonSerializer::Serialize(*document), R"({"a":1,"b":"x","c":true,"d":{"item":"coin"},"MemoryDocument_Version":1})");
    document->DeleteAll();
    // The version is an entry like the others and goes with them, which leaves 0.
    EXPECT_EQ(document->Version(), 0);
    // A JSON null gives no document, while an array is an error.
    EXPECT_FALSE(DocumentJsonSerializer::Deserialize<MemoryDocument>("null"));
    EXPECT_THROW(DocumentJsonSerializer::Deserialize<MemoryDocument>("[1]"), JsonError);
}

TEST_F(Records, ACacheReadsEachKeyOnce)
{
    store.SetInt("a", 1);
    PlayerPrefsCacheRecorder cache;
    EXPECT_EQ(cache.Get("a", 0), 1);
    // Changes the store behind the back of the cache, which must go on giving the 1 that it read
    // first.
    store.SetInt("a", 2);
    EXPECT_EQ(cache.Get("a", 0), 1);
    EXPECT_FALSE(cache.Set("a", Ref<Object>())); // the store refuses it, and the cache keeps what it had
    EXPECT_EQ(cache.Get("a", 0), 1);
    cache.DeleteKey("a");
    EXPECT_FALSE(store.HasKey("a"));
    store.SetInt("b", 1);
    // "b" was never read through the cache, and DeleteAll must remove it all the same.
    cache.DeleteAll();
    EXPECT_FALSE(cache.HasKey("b"));
}

struct LastReward final : RecordBase<Reward>
{
    using RecordBase::RecordBase;
    std::string Key() const override { return "LAST_REWARD"; }
};

TEST_F(Records, ARecordIsLoadedOnFirstUse)
{
    LastReward reward(recorder);
    EXPECT_EQ(reward.Record().amount, 1);
    // Record gives a reference to the copy in memory, so the change is not stored before Save. The
    // fresh LastReward below can know of it just through the store.
    reward.Record().amount = 9;
    EXPECT_FALSE(store.HasKey("LAST_REWARD"));
    reward.Save();
    EXPECT_EQ(LastReward(recorder).Record().amount, 9);
}

}
