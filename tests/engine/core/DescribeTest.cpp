/*
 * Takes records, objects and methods that describe their own members and reaches them by name: to
 * write and read JSON, to set fields from text and to call methods written as text. One half works
 * on plain records, the other on a registered class and its base through Description, Field and
 * CallByName.
 */
#include <gtest/gtest.h>

#include "engine/core/Describe.h"

using namespace Engine;

namespace
{

NAMED_ENUM(Flavour, Sour = 3, Sweet)

struct Point
{
    DESCRIBE_RECORD(Point, x, y)
    int x = 0;
    float y = 0;
};

struct Sweet
{
    DESCRIBE_RECORD(Sweet, name, flavour, places, weights, note)
    std::string name = "plain";
    Flavour flavour = Flavour::Sour;
    std::vector<Point> places;
    std::map<std::string, float> weights;
    std::optional<int> note;
};

class Shelf : public Object
{
    DESCRIBE(Shelf, void, size, neighbour, OnClickTab, OnOpen)

public:
    std::string log;

protected:
    void OnClickTab(int tab, bool on) { log += fmt::format("{} {};", tab, on); }
    Task<> OnOpen()
    {
        log += "open;";
        co_return;
    }
    int size = 1;
    Weak<Shelf> neighbour;
};

class TopShelf : public Shelf
{
    DESCRIBE(TopShelf, Shelf, height)
    float height = 2.5f;
};
REGISTER(Shelf)
REGISTER(TopShelf, {"HotKey", "OnOpen", "O: opens"})

TEST(Describe, ARecordGoesToJsonAndBackInTheOrderOfItsMembers)
{
    Sweet sweet;
    sweet.flavour = Flavour::Sweet;
    sweet.places = {{1, 0.1f}, {2, 3}};
    sweet.weights["net"] = 1.5f;
    // An enum is written as its number, here 3 + 1, and an empty optional as null.
    const std::string text = R"({"name":"plain","flavour":4,"places":[{"x":1,"y":0.1},{"x":2,"y":3.0}],"weights":{"net":1.5},"note":null})";
    EXPECT_EQ(WriteJson(ToJson(sweet)), text);
    Sweet read;
    FromJson(read, ParseJson(text));
    EXPECT_EQ(WriteJson(ToJson(read)), text);

    // An enum may also come by name. Unknown keys are passed over, and members without a key, such
    // as places, keep what they held.
    FromJson(read, ParseJson(R"({"name":null,"flavour":"Sour","unknown":1})"));
    EXPECT_EQ(read.name, "plain");
    EXPECT_EQ(read.flavour, Flavour::Sour);
    EXPECT_EQ(read.places.size(), 2u);
}

TEST(Describe, WrongJsonSaysWhere)
{
    const auto message = [](const char* text)
    {
        try
        {
            Sweet sweet;
            FromJson(sweet, ParseJson(text));
        }
        catch (const JsonError& error)
        {
            return std::string(error.what());
        }
        return std::string();
    };
    EXPECT_EQ(message(R"({"places":[{"x":"one"}]})"), "places: x: a whole number was expected, not \"one\"");
    // Line and column count from 1: two spaces, the name in quotes, colon and space fill ten
    // columns.
    EXPECT_EQ(message("{\n  \"name\": }"), "line 2, column 11: syntax error");
    // Where the text breaks off, the column is one past its last character.
    EXPECT_EQ(message("/"), "line 1, column 2: incomplete JSON");
    EXPECT_EQ(message("//x"), "line 1, column 4: incomplete JSON");
    EXPECT_EQ(message("/* a"), "line 1, column 5: incomplete JSON");
    EXPECT_EQ(message(R"({"a":/)"), "line 1, column 7: incomplete JSON");
    // Too large for an int, so it is refused and not cut down.
    EXPECT_EQ(message(R"({"places":[{"x":5000000000}]})"), "places: x: a whole number was expected, not 5000000000");
}

TEST(Describe, MembersAreReachedByNameAlsoThoseOfABase)
{
    const Description* found = Description::Find("TopShelf");
    ASSERT_TRUE(found);
    Ref<Object> made = found->make();
    EXPECT_EQ(Description::Of(*made), found);
    // The field belongs to the base; In gives its place inside this object.
    const Field& size = *found->FindField("size");
    EXPECT_TRUE(size.type().fromText(size.In(*made), "12"));
    EXPECT_EQ(WriteJson(size.type().toJson(size.In(*made))), "12");
    EXPECT_FALSE(size.type().fromText(size.In(*made), "12x"));

    const Field& neighbour = *found->FindField("neighbour");
    EXPECT_TRUE(neighbour.type().refer(neighbour.In(*made), made.Get()));
    EXPECT_EQ(neighbour.type().target(neighbour.In(*made)), made.Get());
    Object other;
    // A plain Object is no Shelf, so the reference refuses it.
    EXPECT_FALSE(neighbour.type().refer(neighbour.In(*made), &other));

    const std::string on = "true";
    // The text gives tab, and the list beside it supplies the parameter left over.
    CallByName(*made, "OnClickTab(2)", {&on, 1}).Start();
    CallByName(*made, "OnOpen").Start();
    EXPECT_EQ(dynamic_cast<Shelf&>(*made).log, "2 true;open;");
    EXPECT_THROW(CallByName(*made, "OnClickTab(two, true)").Start(), std::invalid_argument);
    EXPECT_THROW(CallByName(*made, "Missing").Start(), std::invalid_argument);
    EXPECT_EQ(found->marks.front().value, "O: opens");
}

}
