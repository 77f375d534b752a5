/*
 * Makes up a fixed population of people and their teams, and works out how far each person has
 * played at a given moment. Traits come from a hash of the person's number, so they are the same
 * after every start and need no storage; only the moment the world began is kept in the database.
 * The population is built once, on first use: people first, then teams, then the teams are filled.
 * Progress, helps and waking hours are calculated anew from the time that is asked for, so two
 * calls with the same time agree.
 */
#include "sandbox/backend/people/People.h"

#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

#include <array>
#include <iterator>
#include <set>
#include <sstream>

namespace Sandbox
{

using Engine::DateTime;

namespace
{

// The hash for a team starts from peopleCount plus its number, so another peopleCount gives all
// teams new ids and badges.
constexpr int peopleCount = 1200, pictureCount = 18, frameCount = 12, badgeCount = 45;
constexpr int teamsOpenAt = 23; // the level from which the game has teams
// Stands in for a country that hoursAhead does not know; see IsHome.
constexpr const char* countryOfTheRest = "GB";

// By Language.
constexpr std::array firstNames{
    "Emma Olivia Amelia Sophie Grace Lily Ruby Ella Chloe Molly Daisy Poppy Hazel Ivy Nora Clara Alice Lucy Rose Violet Eve Maya Zoe Anna "
    "Julia Laura Sarah Hannah Megan Katie Holly Beth Erin Tessa Nina Lena Mia Lea Jana Greta Frieda Paula Marie Camille Manon Juliette "
    "Elise Margot Celine Odette Oliver Harry Jack Leo Noah Ethan Liam Mason Logan Lucas Henry Oscar Archie Theo Felix Max Finn Jonas Lukas "
    "Emil Anton Moritz Karl Otto Louis Hugo Gabriel Arthur Jules Remy Ben Tom Sam Will Joe Dan Nick Ryan Kyle Dylan Owen Caleb Wyatt Wendy "
    "Peggy Martha Doris Betty Susan Linda Carol Judy Frank George Walter Stanley Ralph Howard",
    "Jiwoo Seoyeon Minseo Hayoon Jimin Yuna Subin Chaewon Dahyun Eunji Hyejin Sujin Yejin Nari Bora Haneul Sora Mina Gaeun Yerin Soomin "
    "Boram Arin Jisoo Hyunju Minjun Seojun Dohyun Juwon Jihoon Hyunwoo Junho Sungmin Taeyang Donghyun Woojin Jaehyun Siwoo Kyungho Inho "
    "Yongsu Changmin Seungho Byungchul Youngja",
    "Yui Hina Aoi Sakura Rin Mei Yuna Akari Koharu Himari Miyu Honoka Nanami Kaede Haruka Misaki Ayaka Mayumi Tomoko Naomi Chie Kana "
    "Momoka Emiko Yoko Haruto Sota Yuto Riku Kaito Ren Hayato Takumi Daiki Shota Kenta Naoki Makoto Hiroshi Satoshi Kenji Taro Jiro Akira "
    "Minoru",
    "Lucia Sofia Martina Maria Julia Paula Valeria Daniela Carmen Alma Noa Lola Elena Marina Rocio Pilar Ines Abril Ximena Renata Camila "
    "Regina Fernanda Guadalupe Dolores Hugo Mateo Martin Leo Daniel Alejandro Manuel Pablo Alvaro Adrian Mario Diego Javier Sergio Carlos "
    "Santiago Emiliano Rodrigo Ricardo Arturo Ramon Paco Pepe Nacho Rafa"};

// One row for each Language, in the order of the enum, from which a die picks one of four. A
// country listed twice is twice as likely: half of the English speakers are expected in the US.
// Each country here needs an entry in hoursAhead, because Hours looks it up without a check.
constexpr std::array<std::array<const char*, 4>, 4> homes{
    {{"US", "US", "GB", "DE"}, {"KR", "KR", "KR", "KR"}, {"JP", "JP", "JP", "JP"}, {"ES", "MX", "ES", "MX"}}};
// The shares themselves are 0.46, 0.18, 0.18 and 0.18. The last sum must be 1, so that any Share,
// being below 1, finds a language.
constexpr std::array languageShares{0.46, 0.64, 0.82, 1.0}; // summed up
// Hours from UTC, the same all year, as summer time is not considered.
const std::map<std::string, double, std::less<>> hoursAhead{{"US", -5}, {"GB", 0}, {"DE", 1}, {"ES", 1}, {"MX", -6}, {"KR", 9}, {"JP", 9}};

struct TeamTexts
{
    Language language;
    const char *name, *description;
};

using enum Language;
// The place in this table becomes the team's number, from which its id, badge, country, size and
// required level follow. A row put in or taken out in the middle changes all of these for the
// teams after it.
constexpr TeamTexts teamTexts[]{
    {English, "Honey Spoons", "We share lives, jokes and the last biscuit."},
    {English, "Midnight Bakers", "Night owls welcome. The oven is always warm."},
    {English, "Sugar Rush Club", "Quick players, quick lives. Say hi when you join!"},
    {English, "The Tea Party", "One cup, one level. No hurry here."},
    {English, "Gingerbread Gang", "We never leave a gingerbread man behind."},
    {English, "Berry Good Friends", "Family team. Be kind and give when you can."},
    {English, "Cotton Cloud Nine", "Daily players only, please. We love the events!"},
    {English, "Jelly Hikers", "One step a day and a wobble in between."},
    {English, "Crumbs and Crowns", "We aim for the top and tidy up afterwards."},
    {English, "Grandma's Kitchen", "Mostly grandparents. Everybody gets a second helping."},
    {English, "Lemon Drop Lane", "A bit sour on Mondays, sweet all week."},
    {English, "Candy Commuters", "We play on the train. Sorry for tunnels."},
    {English, "Waffle Wizards", "Magic gloves on, forks ready."},
    {English, "Purple Picnic", "Bring a blanket and a life or two."},
    {English, "Marshmallow Moon", "Soft people for hard levels."},
    {English, "Toffee Knights", "Brave, loyal and slightly sticky."},
    {English, "Lazy Sundays", "No rules. Well, one: have fun."},
    {English, "Peach Pirates", "Give a life, get a treasure map."},
    {English, "Nutty Professors", "We have a theory for every level."},
    {English, "Five More Minutes", "That is what we always say."},
    {English, "Sprinkle Squad", "Active team. Gone for two weeks means a free place."},
    {English, "Rainbow Rollers", "All ages, all countries, all colours."},
    {English, "Cherry on Top", "High levels, high spirits. Help is a must."},
    {English, "Cocoa Corner", "A quiet place for busy people."},
    {English, "Butterfly Bakery", "We chat more than we play."},
    {English, "Pancake Stackers", "Stacking up wins since breakfast."},
    {English, "The Sweet Tooth", "Ask, and a life comes. Promise."},
    {Korean, "달콤한 오후", "퇴근하고 한 판! 하트는 바로바로 보내요."},
    {Korean, "꿀단지", "매일 접속하는 분 환영해요. 서로 돕고 즐겨요."},
    {Korean, "젤리 탐험대", "어려운 레벨도 함께라면 괜찮아요."},
    {Korean, "야식 클럽", "밤에 더 활발한 팀입니다. 조용히 즐기셔도 돼요."},
    {Korean, "초코송이 마을", "가족 같은 팀이에요. 인사만 잘하면 됩니다."},
    {Korean, "구름빵 친구들", "수다 환영, 잠수는 2주까지!"},
    {Korean, "무지개 떡집", "나이 상관없이 모두 모여요."},
    {Korean, "별사탕", "높은 레벨만 모였어요. 하트 나눔은 필수!"},
    {Korean, "엄마의 쉬는 시간", "아이 재우고 모이는 팀이에요."},
    {Korean, "호떡집에 불났다", "이벤트 열심히 하는 팀! 같이 불태워요."},
    {Korean, "느긋한 곰돌이", "천천히 해도 괜찮은 곳."},
    {Japanese, "おやつの時間", "三時になったら集合！のんびり遊ぼう。"},
    {Japanese, "はちみつ横丁", "ライフはすぐに送ります。あいさつ大歓迎。"},
    {Japanese, "まんまるプリン", "毎日ちょっとずつ。初心者さんもどうぞ。"},
    {Japanese, "夜ふかし製菓", "夜に強いチームです。昼は寝てます。"},
    {Japanese, "わたあめ雲", "ふわっと楽しく。ノルマなし。"},
    {Japanese, "こんぺいとう", "上級者の集まり。助け合いが条件です。"},
    {Japanese, "どらやき同盟", "イベントはみんなで走ります！"},
    {Japanese, "ねことケーキ", "ねこの話が多めのチームです。"},
    {Japanese, "いちご畑", "家族で遊んでいる人が多いです。"},
    {Japanese, "通勤電車", "行きと帰りに一回ずつ。"},
    {Japanese, "にじいろゼリー", "むずかしいレベルもいっしょにクリア！"},
    {Spanish, "La Merienda", "Un nivel, un café y buena compañía."},
    {Spanish, "Abejas Dulces", "Damos vidas todos los días. ¡Saluda al entrar!"},
    {Spanish, "Turrón y Punto", "Equipo activo y con mucho humor."},
    {Spanish, "Los Churreros", "Madrugamos para jugar calentito."},
    {Spanish, "Nube de Azúcar", "Sin prisas y sin malas caras."},
    {Spanish, "Abuelas al Poder", "Aquí nadie se queda con hambre ni sin vidas."},
    {Spanish, "Piñata Club", "Le damos fuerte a los eventos."},
    {Spanish, "Sobremesa", "Charlamos mucho y jugamos más."},
    {Spanish, "Cajeta y Canela", "Amigos de todas partes. Ayudar es la única regla."},
    {Spanish, "Siesta Dorada", "De tres a cinco no contestamos."},
    {Spanish, "Reyes del Caramelo", "Niveles altos y corazón grande."},
};

/// One of the many dice of a person, each of which always falls the same way.
uint64_t Die(int64_t who, int64_t which)
{
    // Spreads neighbouring numbers over all 64 bits. The arithmetic is unsigned, so overflow
    // simply wraps. Changing a constant would turn everybody into somebody else, with a new id.
    uint64_t x = uint64_t(who) * 0x9E3779B97F4A7C15u + uint64_t(which) * 0xD1B54A32D192ED03u + 0x2545F4914F6CDD1Du;
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9u;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EBu;
    return x ^ (x >> 31);
}
// Keeps the upper 53 bits, as many as a double holds exactly, so nothing is rounded up to 1.
double Share(int64_t who, int64_t which) { return double(Die(who, which) >> 11) * 0x1p-53; } // from 0, below 1

// The values go into the hash, so moving an entry changes the people. IdDie + 1 is in use as well,
// by NewId. NameOf takes three dice for each try from 100 on, which leaves 300 tries before
// DayDie, and from there the days since 1970 are added without an upper end.
enum Dice {
    LanguageDie,
    HomeDie,
    TemperDie,
    StartDie,
    PaceDie,
    PictureDie,
    FrameDie,
    HelpsDie,
    WakeDie,
    SleepDie,
    IdDie,
    NameDie = 100,
    DayDie = 1000
};

// Sixteen and eight hex digits, 24 together. People use the numbers below peopleCount and teams
// those from it on, so the two draw different dice.
std::string NewId(int64_t who) { return fmt::format("{:016x}{:08x}", Die(who, IdDie), uint32_t(Die(who, IdDie + 1))); }

/// "Emma", "emma88", "Emma K", "Emma 7", "EMMA", "emma1987"
std::string NameOf(int number, Language language, std::set<std::string>& taken)
{
    std::istringstream list(firstNames[size_t(language)]);
    const std::vector<std::string> names(std::istream_iterator<std::string>(list), {});
    // Each try throws three dice, for the name, the pattern and the digits. If the result is
    // taken, the next three are used, so a name depends on who came before, and people must be
    // made in the order of their numbers.
    for (int64_t die = NameDie;; die += 3)
    {
        std::string name = names[Die(number, die) % names.size()];
        const uint64_t pattern = Die(number, die + 1) % 10, digits = Die(number, die + 2);
        // Of ten patterns, 0 and 1 leave the name as it is, 7 to 9 write it small and 6 in
        // capitals. The lists hold plain ASCII, which this change letter by letter relies on.
        if (pattern >= 7) std::ranges::transform(name, name.begin(), [](char c) { return char(std::tolower(c)); });
        if (pattern == 6) std::ranges::transform(name, name.begin(), [](char c) { return char(std::toupper(c)); });
        if (pattern == 2 || pattern == 3) name += fmt::format(" {}", char('A' + digits % 26));
        if (pattern == 4) name += fmt::format(" {}", 1 + digits % 99);
        if (pattern == 5 || pattern == 8) name += fmt::format("{:02}", digits % 100);
        // Gives years from 1955 to 2009.
        if (pattern == 9) name += std::to_string(1955 + digits % 55);
        // The length is tested first, so a name that is too short does not get into the set.
        // Capitals count, so "EMMA" and "emma" can both exist.
        if (name.size() >= 3 && taken.insert(name).second) return name;
    }
}

People::Person NewPerson(int number, std::set<std::string>& taken)
{
    People::Person person{.number = number, .id = NewId(number), .team = -1};
    // Finds the first sum above the share: 0.5 passes 0.46 and stops at 0.64, which is Korean.
    person.language = Language(std::ranges::upper_bound(languageShares, Share(number, LanguageDie)) - languageShares.begin());
    person.name = NameOf(number, person.language, taken);
    person.country = homes[size_t(person.language)][Die(number, HomeDie) % 4];
    person.temper = Temper(Die(number, TemperDie) % 3);
    // The power draws people towards the low levels: a share of 0.25 gives only an eighth of
    // LastLevel.
    person.start = People::LastLevel * std::pow(Share(number, StartDie), 1.5);
    // Levels for each played day, from 0.45 to just under 13.5. Squaring the share keeps most
    // people slow: the middle one, at 0.5, makes about 1.05.
    person.pace = 0.45 * std::pow(30, std::pow(Share(number, PaceDie), 2));
    // Six pictures are there from the beginning, and each later one well before this.
    const int pictures = std::min(6 + std::max(int(person.start) / 25 - 1, 0), pictureCount);
    // Gives -1 or the index of a picture. With a start of 130 there are 6 + 4 = 10 pictures, so
    // the result lies between -1 and 9.
    person.picture = int(Die(number, PictureDie) % uint64_t(pictures + 1)) - 1;
    person.frame = int(Die(number, FrameDie) % frameCount);
    return person;
}

struct Population
{
    // A person's number is also his index here, and the same holds for teams. Find and FindTeam
    // rely on it, so neither list may be reordered.
    std::vector<People::Person> people;
    std::vector<People::Team> teams;
    std::map<std::string, int, std::less<>> numbers, teamNumbers; // by id

    Population()
    {
        std::set<std::string> taken;
        for (int number = 0; number < peopleCount; ++number)
        {
            people.push_back(NewPerson(number, taken));
            numbers[people.back().id] = number;
        }
        for (const TeamTexts& texts : teamTexts) AddTeam(texts);
        std::vector<People::Team*> choosiestFirst;
        // Pointers are taken only now that all teams are added, since a growing vector would move
        // them.
        for (People::Team& team : teams) choosiestFirst.push_back(&team);
        // Teams with high demands choose first. Otherwise those without any would use up the few
        // advanced players.
        std::ranges::stable_sort(choosiestFirst, std::greater(), &People::Team::requiredLevel);
        for (People::Team* team : choosiestFirst) Fill(*team);
    }

    void AddTeam(const TeamTexts& texts)
    {
        // The cycles have different lengths, so the traits mix. Number 2 is private, asks for
        // level 50 and is at home in GB; number 4 is open and asks for 120.
        constexpr std::array requiredLevels{0, 0, 50, 0, 120};
        const int number = int(teams.size());
        teams.push_back({.number = number,
                         .id = NewId(peopleCount + number),
                         .name = texts.name,
                         .description = texts.description,
                         .language = texts.language,
                         .country = homes[size_t(texts.language)][size_t(number) % 4],
                         .badge = int(Die(peopleCount + number, PictureDie) % badgeCount),
                         .isPrivate = number % 4 == 2,
                         .requiredLevel = requiredLevels[size_t(number) % requiredLevels.size()]});
        teamNumbers[teams.back().id] = number;
    }

    // Takes the first people in order of number who are free, speak the language and are far
    // enough. If too few are left, the team stays smaller than planned.
    void Fill(People::Team& team)
    {
        constexpr std::array sizes{12, People::TeamCapacity, 16, 8, 13, 9};
        const size_t size = size_t(sizes[size_t(team.number) % sizes.size()]);
        for (People::Person& person : people)
        {
            if (team.members.size() == size) return;
            // Looks at the level at the start, not at today's progress, so who is in which team
            // does not change with time. Even a team that asks for nothing takes nobody below 23.
            if (person.team >= 0 || person.language != team.language || person.start < std::max(team.requiredLevel, teamsOpenAt)) continue;
            // Membership is kept on both sides, and the two must agree.
            person.team = team.number;
            team.members.push_back(person.number);
        }
    }
};

const Population& ThePopulation()
{
    // Built at the first call and never destroyed, so the references and pointers given out stay
    // valid until the process ends.
    [[clang::no_destroy]] static const Population population;
    return population;
}

// The comma lets a constant's initializer add the table at program start, before WorldBegan reads
// or writes it.
const bool hasWorldTable = (Database::AddTables("CREATE TABLE IF NOT EXISTS world (id INTEGER PRIMARY KEY, began INTEGER)"), true);

/// When somebody first asked for the people of this sandbox.
const DateTime& WorldBegan()
{
    static const DateTime began = []
    {
        // The row always has the id 1, so only the very first run writes it. Later runs ignore the
        // insert and read the old time back, and progress goes on across restarts.
        Database::Run("INSERT OR IGNORE INTO world VALUES (1, ?)", {int64_t(WorldTime().UnixSeconds())});
        return DateTime::FromUnixSeconds(std::stod(Database::Find("SELECT began FROM world").value()));
    }();
    return began;
}

struct Hours
{
    int64_t day;
    double hour, wakes, sleeps;

    Hours(const People::Person& person, const DateTime& when)
    {
        // Days since 1970 by the person's own clock. At 18:00 UTC it is 3:00 in Korea, and the day
        // is already the next one.
        const double days = when.UnixSeconds() / 86400 + hoursAhead.find(person.country)->second / 24;
        day = int64_t(std::floor(days));
        hour = (days - std::floor(days)) * 24;
        // He wakes between 6:30 and 9:00 and goes to sleep between 21:30 and shortly before
        // midnight. Waking and sleeping thus fall on the same day, which IsAwake and PlayedDays
        // need.
        wakes = 6.5 + 2.5 * Share(person.number, WakeDie);
        sleeps = 21.5 + 2.4 * Share(person.number, SleepDie);
    }
};

/// Days, of which some count for more and some for less, and which only go by while he is awake.
double PlayedDays(const People::Person& person, const DateTime& when)
{
    const Hours hours(person, when);
    // Where the count stands when a day begins: the day plus up to 0.4. With shares of 0.25 and
    // 0.75 for two days in a row, the first counts 1 + 0.3 - 0.1 = 1.2. A day is worth between 0.6
    // and 1.4, so the count never runs backwards.
    const auto until = [&](int64_t day) { return double(day) + 0.4 * Share(person.number, DayDie + day); };
    // Stands still before he wakes and after he sleeps, and grows evenly between. One day ends at
    // the value with which the next begins, so there is no jump at midnight.
    return std::lerp(until(hours.day), until(hours.day + 1), std::clamp((hours.hour - hours.wakes) / (hours.sleeps - hours.wakes), 0., 1.));
}

bool IsHome(const std::string& home, std::string_view country)
{
    // A player from a country not listed in hoursAhead, such as FR, is matched with the people
    // from GB.
    return home == (hoursAhead.contains(country) ? country : countryOfTheRest);
}

}

double People::Person::Progress(const DateTime& when) const
{
    // The difference of two counts, so that everybody stands exactly at his start when the world
    // begins.
    const double days = PlayedDays(*this, when) - PlayedDays(*this, WorldBegan());
    // Before the beginning the level shrinks by half for each 365 days back. A straight line would
    // fall below zero for those who start low.
    return days >= 0 ? start + pace * days : start * std::exp2(days / 365);
}

// Follows progress by a factor fixed for each person, so it does not fall as time goes on. At
// level 200 with a share of 0.5 it is 150.
int People::Person::Helps(const DateTime& when) const { return team < 0 ? 0 : int(Progress(when) * 1.5 * Share(number, HelpsDie)); }

bool People::Person::IsAwake(const DateTime& when) const
{
    const Hours hours(*this, when);
    return hours.wakes <= hours.hour && hours.hour < hours.sleeps;
}

bool People::Person::IsFrom(std::string_view anyCountry) const { return IsHome(country, anyCountry); }
bool People::Team::IsFrom(std::string_view anyCountry) const { return IsHome(country, anyCountry); }

std::map<std::string, int> People::Person::CommonInt() const { return {{"UserProfileIcon", picture}, {"UserProfileFrame", frame}}; }

// Fixes the beginning now, rather than whenever somebody's progress is first asked for.
void People::Begin() { WorldBegan(); }

const std::vector<People::Person>& People::All() { return ThePopulation().people; }
const std::vector<People::Team>& People::Teams() { return ThePopulation().teams; }

// Gives null for an id that belongs to none of these people, so callers must test for it.
const People::Person* People::Find(std::string_view userId)
{
    const auto found = ThePopulation().numbers.find(userId);
    return found == ThePopulation().numbers.end() ? nullptr : &All()[size_t(found->second)];
}

const People::Team* People::FindTeam(std::string_view teamId)
{
    const auto found = ThePopulation().teamNumbers.find(teamId);
    return found == ThePopulation().teamNumbers.end() ? nullptr : &Teams()[size_t(found->second)];
}

}
