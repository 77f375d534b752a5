/*
 * Compares Base64, URL escapes, GUIDs and AES with known results and makes sure that malformed
 * input throws or, in escapes, stays as it is.
 */
#include "engine/core/Encoding.h"
#include "engine/core/Aes.h"

using namespace Engine;

TEST(Encoding, Base64ReadsWhatItWritesAndNothingElse)
{
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF", "+/8="}};
    for (const auto& [bytes, text] : cases)
    {
        EXPECT_EQ(Base64::Encode(bytes), text);
        // A line break at the end is allowed.
        EXPECT_EQ(Base64::Decode(text + "\r\n"), bytes);
    }
    // Padding is missing, misplaced or followed by more, or a character is foreign.
    for (const char* text : {"Zg", "Z===", "Zg==Zg==", "Z!==", "===="}) EXPECT_THROW(Base64::Decode(text), std::invalid_argument) << text;
}

TEST(Encoding, EscapesValuesForAddresses)
{
    EXPECT_EQ(EscapeUrl("a b/é&"), "a%20b%2F%C3%A9%26");
    EXPECT_EQ(EscapeUrl("a b+/=", UrlStyle::Form), "a+b%2b%2f%3d");
    // %zz and %4 are no complete escapes and stay.
    EXPECT_EQ(UnescapeUrl("a+b%2b%C3%A9%zz%4"), "a b+é%zz%4");
    EXPECT_THAT(NewGuid(), testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
}

TEST(Encoding, AesGivesTheStandardsExample)
{
    const std::string key = Base64::Decode("K34VFiiu0qar9xWICc9PPA=="), iv = Base64::Decode("AAECAwQFBgcICQoLDA0ODw==");
    const std::string plain = Base64::Decode("a8G+4i5An5bpPX4Rc5MXKg==");
    const std::string block = Aes::Encrypt(plain, key, iv, Aes::Padding::Zeros);
    EXPECT_EQ(ToHex(block), "7649abac8119b246cee98e9b12e9197d");
    // The default padding is added and taken off again, unlike Zeros, which leaves a full block
    // alone.
    EXPECT_EQ(Aes::Decrypt(Aes::Encrypt(plain, key, iv), key, iv), plain);
    EXPECT_THROW(Aes::Decrypt(block, key, iv), std::invalid_argument); // it does not end in padding
    EXPECT_THROW(Aes::Encrypt(plain, "short", iv), std::invalid_argument);
}
