// Makes the boxes of sweets from what each episode is to be like, and gives each the time that a player needs:
//
//     sweets make FOLDER FIRST LAST      writes these of the 100 levels, and tells how they went
//     sweets measure FIRST LAST          plays them as they are
//     sweets drop TIMES NUMBER           tells whether all of it comes to rest in the box of this level
//     sweets film PICTURE NUMBER         shows how the box of this level fills
//
// The player sees what lies on top, overlooks some of it, and needs 0.8 s for a tap. He wins eight of ten plays, and half of the hard ones.
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Window.h"
#include "engine/store/Folders.h"
#include "game/modes/match3d/Heap.h"
#include "game/modes/match3d/Tray.h"

#include <random>

using namespace Custom;
using Match3D::Difficulty, Match3D::Heap, Match3D::HeapObject, Match3D::PieceCount;
using Box = Match3D::Level;

namespace
{

constexpr int levelsOfEpisode = 20;

// ---- what is in a box

struct Kind
{
    std::string_view name;
    enum Colour { Gold, Pink, Red, Brown, Blue, Green, Violet, Cream } colour; // what is seen of it first
};
using enum Kind::Colour;

/// In the order in which the player gets to know them. An episode has all that are known by then.
constexpr Kind kinds[] = {
    {"GummyBear_Y", Gold},  {"Donut_P", Pink},   {"Strawberry", Red},  {"Cookie", Brown},     {"Lollipop_R", Red},
    {"Banana", Gold},       {"Cupcake_P", Pink}, {"Pretzel", Brown},   {"Bonbon_B", Blue},    {"Star", Gold},
    {"Croissant", Gold},    {"Cherries", Red},   {"Macaron_G", Green}, {"Waffle", Gold}, // the first episode
    {"Cake", Pink},         {"IceCone", Cream},  {"Heart", Red},       {"GummyBear_R", Red},  {"Donut_C", Blue},
    {"CandyCane", Red}, // the second
    {"Chocolate", Brown},   {"Popsicle", Blue},  {"Melon", Red},       {"Macaron_V", Violet}, {"Lollipop_B", Blue}, // the third
    {"Gingerbread", Brown}, {"Honey", Gold},     {"Liquorice", Brown}, {"Cupcake_B", Blue},   {"Bonbon_R", Red},
    {"GummyBear_G", Green}, // the fourth
    {"Donut_M", Green},     {"Macaron_B", Blue}, {"Lollipop_O", Gold}, {"Cupcake_Y", Gold},   {"Bonbon_G", Green}, // the last
};

struct Episode
{
    int knownKinds, fewestObjects, mostObjects, fewestKinds, mostKinds;
};
constexpr Episode episodes[] = {
    {14, 30, 90, 6, 10}, {20, 42, 105, 7, 11}, {25, 54, 120, 8, 12}, {31, 60, 135, 8, 13}, {36, 66, 147, 9, 14}};
static_assert(std::end(episodes)[-1].knownKinds == std::size(kinds), "a new kind counts from its episode on");

std::string_view ShapeOf(std::string_view kind) { return kind.substr(0, kind.find('_')); }

Box MakeBox(int index, int fewerKinds)
{
    if (index == 0)
        return {.author = "Meadow",
                .objects = {{"Zaf3_Donut_P", 3},
                            {"Zaf3_Strawberry", 3},
                            {"Zaf3_Cookie", 3},
                            {"Zaf3_GummyBear_Y", 3}}, // room for the lesson below
                .goals = {{"Zaf3_GummyBear_Y", 3}, {"Zaf3_Donut_P", 3}}};

    const Episode& episode = episodes[index / levelsOfEpisode];
    const int number = index % levelsOfEpisode;
    std::mt19937 dice(unsigned(index + 1));
    Box box{.author = "Meadow"};
    if (number % 5 == 4) box.difficulty = number + 1 == levelsOfEpisode ? Difficulty::SuperHard : Difficulty::Hard;
    const float way = float(number) / float(levelsOfEpisode - 1);
    const int objectCount = int(std::lerp(float(episode.fewestObjects), float(episode.mostObjects), way)) / 3 * 3;
    const int kindCount = int(std::lround(std::lerp(float(episode.fewestKinds), float(episode.mostKinds), way))) - fewerKinds;

    // The newest are in it more often, and each colour as often as the others. Two colours of one shape meet only where it is to be hard.
    std::vector<const Kind*> order;
    for (int i = 0; i < episode.knownKinds; ++i) order.push_back(&kinds[i]);
    std::ranges::shuffle(order, dice);
    std::ranges::stable_partition(order, [&](const Kind* kind) { return kind - kinds >= episode.knownKinds - 6 && dice() % 2; });
    std::map<Kind::Colour, int> ofColour;
    while (int(box.objects.size()) < kindCount && !order.empty())
    {
        const auto next = std::ranges::min_element(order, {}, [&](const Kind* kind) { return ofColour[kind->colour]; });
        const Kind& kind = **next;
        order.erase(next);
        ++ofColour[kind.colour];
        box.objects.push_back({fmt::format("Zaf3_{}", kind.name), 3});
        if (box.difficulty == Difficulty::Normal)
            std::erase_if(order, [&](const Kind* other) { return ShapeOf(other->name) == ShapeOf(kind.name); });
    }
    for (int left = objectCount - 3 * int(box.objects.size()); left > 0; left -= 3) box.objects[dice() % box.objects.size()].count += 3;

    const size_t goalCount = std::min<size_t>(2 + size_t(way * 2.5f), 4);
    for (size_t i = 0; i < goalCount; ++i) box.goals.push_back(box.objects[i]);
    return box;
}

// ---- a player

struct Thing
{
    int kind = 0;
    Vector3 place;
    float radius = 0;
    std::vector<int> above; // for five points of it, how many things lie over each
    std::vector<std::pair<int, int>> covers; // which points of which others
    bool isTaken = false;

    bool IsSeen() const { return !isTaken && std::ranges::count(above, 0) >= 2; }
};

constexpr int framesOfDrop = 180;

/// The level's sweets, above their box.
Heap& Fill(const Box& box, Node& world, uint64_t seed)
{
    Engine::Random::SetSeed(seed);
    const Ref<Node> node = Node::Create("Heap", world);
    world.Add<Camera>();
    node->SetSize({640, 800});
    Heap& heap = node->Add<Heap>();
    for (const PieceCount& kind : box.objects)
        for (int i = 0; i < kind.count; ++i) heap.Add(kind.kind);
    heap.Stack();
    return heap;
}

/// Where everything comes to lie.
std::vector<Thing> Drop(const Box& box, uint64_t seed)
{
    const Ref<Node> world = Node::Create("World");
    Heap& heap = Fill(box, *world, seed);
    heap.Drop().Start();
    std::vector<Thing> things;
    for (int kind = 0; kind < int(box.objects.size()); ++kind)
        for (int i = 0; i < box.objects[size_t(kind)].count; ++i) things.push_back({.kind = kind, .above = std::vector<int>(5)});
    Program::Steps(framesOfDrop);
    for (size_t i = 0; i < things.size(); ++i)
    {
        things[i].place = heap.Objects()[i]->GetNode().LocalPosition();
        things[i].radius = heap.Objects()[i]->Radius() * 0.8f;
    }
    world->DestroyNow();

    for (Thing& upper : things)
        for (int i = 0; i < int(things.size()); ++i)
        {
            Thing& lower = things[size_t(i)];
            if (upper.place.z >= lower.place.z) continue;
            const float half = lower.radius / 2;
            const Vector2 points[] = {{0, 0}, {half, 0}, {-half, 0}, {0, half}, {0, -half}};
            for (int point = 0; point < 5; ++point)
                if ((Vector2(lower.place) + points[point] - Vector2(upper.place)).Length() < upper.radius)
                {
                    ++lower.above[size_t(point)];
                    upper.covers.emplace_back(i, point);
                }
        }
    return things;
}

/// The seconds until all is collected; infinite when the tray was full before.
double Play(const Box& box, std::vector<Thing> things, std::mt19937& dice)
{
    constexpr double secondsOfTap = 0.8, shareOverlooked = 0.35, secondsOfFlight = 0.5;
    const double pace = std::uniform_real_distribution(0.85, 1.25)(dice);
    std::vector<int> wanted(box.objects.size()), inTray(box.objects.size());
    for (const PieceCount& goal : box.goals)
        wanted[size_t(std::ranges::find(box.objects, goal.kind, &PieceCount::kind) - box.objects.begin())] = goal.count;

    double seconds = 0;
    int looks = 0;
    for (int taken = 0; std::ranges::any_of(wanted, [](int count) { return count > 0; }); seconds += secondsOfTap * pace)
    {
        std::vector<std::vector<Thing*>> seen(box.objects.size());
        for (Thing& thing : things)
            if (thing.IsSeen() && std::uniform_real_distribution(0., 1.)(dice) > shareOverlooked)
                seen[size_t(thing.kind)].push_back(&thing);

        // First what can be completed, then what the tray has begun, and then what is wanted.
        int best = -1, bestWorth = 0;
        for (int kind = 0; kind < int(seen.size()); ++kind)
        {
            const int there = int(seen[size_t(kind)].size()), begun = inTray[size_t(kind)];
            if (there == 0) continue;
            const bool completes = there + begun >= 3 && taken + 3 - begun <= Match3D::Tray::SlotCount;
            const int worth = 1 + (completes ? 100 : 0) + (wanted[size_t(kind)] > 0 ? 30 : 0) + 20 * begun + there;
            if (worth > bestWorth) best = kind, bestWorth = worth;
        }
        // With little room left he looks again before he takes anything else.
        if (best < 0 || (bestWorth < 100 && taken >= 5 && looks++ < 6)) continue;
        looks = 0;

        Thing& thing = *seen[size_t(best)][dice() % seen[size_t(best)].size()];
        thing.isTaken = true;
        for (const auto& [other, point] : thing.covers) --things[size_t(other)].above[size_t(point)];
        --wanted[size_t(best)];
        ++taken;
        if (++inTray[size_t(best)] == 3) inTray[size_t(best)] = 0, taken -= 3;
        if (taken == Match3D::Tray::SlotCount || seconds > 1000) return std::numeric_limits<double>::infinity();
    }
    return seconds + secondsOfFlight;
}

/// How long many plays took, the quickest first.
std::vector<double> PlayOften(const Box& box)
{
    constexpr int drops = 4, playsOfDrop = 50;
    std::vector<double> times;
    std::mt19937 dice(7);
    for (int drop = 1; drop <= drops; ++drop)
    {
        const std::vector<Thing> things = Drop(box, uint64_t(drop));
        for (int i = 0; i < playsOfDrop; ++i) times.push_back(Play(box, things, dice));
    }
    std::ranges::sort(times);
    return times;
}

void Print(int index, const Box& box, const std::vector<double>& times)
{
    const auto won = std::ranges::count_if(times, [&](double time) { return time <= box.seconds; });
    const auto full = std::ranges::count_if(times, [](double time) { return std::isinf(time); });
    fmt::print("{:3} {:9} {:3} objects of {:2} kinds, {} goals: {:3.0f} s, won {:2} %, tray full {:2} %\n", index + 1,
               NameOf(box.difficulty), box.ObjectCount(), box.objects.size(), box.goals.size(), box.seconds, won * 100 / int(times.size()),
               full * 100 / int(times.size()));
}

/// As many kinds as the tray has room for.
Box Make(int index, std::vector<double>& times)
{
    constexpr double shareWon = 0.8, shareOfHard = 0.5, mostFull = 0.12, shortest = 40; // the last 30 s are red
    Box box;
    for (int fewerKinds = 0;; ++fewerKinds)
    {
        box = MakeBox(index, fewerKinds);
        times = PlayOften(box);
        if (double(std::ranges::count_if(times, [](double time) { return std::isinf(time); })) <= mostFull * double(times.size())) break;
    }
    const double needed = times[size_t(double(times.size()) * (box.difficulty == Difficulty::Normal ? shareWon : shareOfHard))];
    box.seconds = float(std::max(std::ceil(needed / 5) * 5, index == 0 ? 60. : shortest)); // the first one is for learning
    return box;
}

/// Twelve pictures of the drop, side by side.
void Film(const std::filesystem::path& target, const Box& box)
{
    constexpr int columns = 6, count = 12, framesApart = 7, width = 360, height = 450;
    Screen::SetSize({720, 900});
    if (!Window::Open({.width = width, .height = height, .isOffscreen = true})) throw std::runtime_error("there is nothing to draw on");
    const Ref<Node> world = Node::Create("World");
    const Ref<Node> ground = Node::Create("Ground", world), scene = Node::Create("Scene", world);
    ground->Add<Image>().SetSprite("SweetBox");
    scene->SetSize({720, 900});
    MeshScene& meshes = scene->Add<MeshScene>();
    Heap& heap = Fill(box, *world, 1);
    world->Get<Camera>()->SetView({720, 900});
    meshes.SetFloor(heap.Depth());
    heap.Drop().Start();
    Picture film{width * columns, height * count / columns, std::vector<Color32>(size_t(width * height * count))};
    for (int i = 0; i < count; ++i)
    {
        const Picture now = Window::Read();
        const int left = i % columns * width, bottom = film.height - (i / columns + 1) * height;
        for (int y = 0; y < height; ++y)
            std::copy_n(now.pixels.begin() + y * width, width, film.pixels.begin() + (bottom + y) * film.width + left);
        Program::Steps(framesApart);
    }
    Engine::WriteFile(target, film.ToPng());
    world->DestroyNow();
    Window::Close();
}

/// Whether everything comes to rest, in time and in the box.
void TellOfDrops(int count, const Box& box)
{
    int resting = 0, inside = 0, longest = 0;
    for (int seed = 1; seed <= count; ++seed)
    {
        const Ref<Node> world = Node::Create("World");
        Heap& heap = Fill(box, *world, uint64_t(seed));
        const Task<> drop = heap.Drop();
        int frames = 0;
        for (; !drop.IsDone() && frames < framesOfDrop; ++frames) Program::Step();
        longest = std::max(longest, frames);
        Program::Steps(60);
        const auto& objects = heap.Objects();
        resting += std::ranges::all_of(objects, [](const Ref<HeapObject>& object) { return object->Body().IsResting(); });
        inside += std::ranges::all_of(objects, [&](const Ref<HeapObject>& object)
        {
            const Vector3 place = object->GetNode().LocalPosition();
            return heap.GetNode().LocalRect().Contains(place) && place.z < heap.Depth();
        });
        world->DestroyNow();
    }
    fmt::print("{} drops of {} sweets: {} at rest, {} inside, the longest in {:.2f} s\n", count, box.ObjectCount(), resting, inside,
               longest / 60.);
}

void Run(std::vector<std::string> words)
{
    if (words.size() == 3 && words[0] == "drop") return TellOfDrops(std::stoi(words[1]), Box::Load(std::stoi(words[2]) - 1));
    if (words.size() == 3 && words[0] == "film") return Film(words[1], Box::Load(std::stoi(words[2]) - 1));
    const bool makes = words.size() == 4 && words[0] == "make";
    if (!makes && (words.size() != 3 || words[0] != "measure"))
        throw std::runtime_error(
            "usage: sweets make FOLDER FIRST LAST, sweets measure FIRST LAST, sweets drop TIMES NUMBER, or sweets film PICTURE NUMBER");
    for (int number = std::stoi(words[words.size() - 2]); number <= std::stoi(words.back()); ++number)
    {
        std::vector<double> times;
        const Box box = makes ? Make(number - 1, times) : Box::Load(number - 1);
        if (!makes) times = PlayOften(box);
        if (const std::string fault = box.Fault(); !fault.empty()) throw std::runtime_error(fmt::format("level {}: {}", number, fault));
        if (makes)
            Engine::WriteFile(std::filesystem::path(words[1]) / fmt::format("{}.json", number),
                              Engine::WriteJson(Engine::ToJson(box), 2) + "\n");
        Print(number - 1, box, times);
    }
}

}

int main(int argc, char** argv)
{
    AtStart::Run(StartStage::Earliest);
    int status = 0;
    try
    {
        Run({argv + 1, argv + argc});
    }
    catch (const std::exception& failure)
    {
        fmt::print(stderr, "sweets: {}\n", failure.what());
        status = 1;
    }
    Program::Finish();
    return status;
}
