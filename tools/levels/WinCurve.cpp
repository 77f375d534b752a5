/*
 * Turns win percentages into the text of an SVG picture. ToSvg counts the rows of a hundred
 * levels, opens the svg element, lets CurvePainter append one element after another to a single
 * string, and closes it at the end. X and Y turn level and share into places, so that grid, lines
 * and dots fit each other. Later elements cover earlier ones, which is why the grid comes first
 * and the dots last.
 */
#include "tools/levels/WinCurve.h"

namespace
{

class CurvePainter
{
public:
    // In SVG units. A row is 200 high but the next begins 250 further down; the 50 between them
    // hold the level numbers.
    static constexpr int LevelsInRow = 100, Step = 12, Left = 60, Top = 60, Height = 200, RowDistance = 250;
    static constexpr const char *Careful = "#2f7d4f", *Careless = "#9a93a8", *Hard = "#e08a00", *VeryHard = "#c2255c";

    std::string svg;

    void Text(int x, int y, std::string_view text, std::string_view anchor, std::string_view color = "#4a3b52")
    {
        Add(R"(<text x="{}" y="{}" text-anchor="{}" fill="{}">{}</text>)", x, y, anchor, color, text);
    }

    /// With a band for the share that an ordinary level should have.
    void Grid(int row)
    {
        // Row 1 begins with level 101. Since y grows downwards, 90 % is the upper edge of the
        // band: in row 0 it reaches from y 80 to y 140.
        const int first = row * LevelsInRow + 1, width = LevelsInRow * Step;
        Add(R"(<rect x="{}" y="{}" width="{}" height="{}" fill="#e6f4e8"/>)", Left, Y(first, 90), width, Y(first, 60) - Y(first, 90));
        for (int share = 0; share <= 100; share += 25)
        {
            Add(R"(<path d="M{} {}h{}" stroke="#ddd6e0"/>)", Left, Y(first, share), width);
            Text(Left - 8, Y(first, share) + 4, fmt::format("{} %", share), "end");
        }
        for (int level = first + 9; level < first + LevelsInRow; level += 10)
            Text(X(level), Y(level, 0) + 20, std::to_string(level), "middle");
    }

    void Line(const std::vector<WinCurve::Point>& points, int WinCurve::Point::* share, std::string_view color)
    {
        std::string way;
        for (int former = -1; const WinCurve::Point& point : points)
        {
            // The exchange stands first, so the former level is stored for each point. A line goes
            // on only to the very next level in the same row: levels 99, 100, 101 and 103 give M,
            // L, M, M. Points have to come in rising order.
            const bool goesOn = std::exchange(former, point.level) == point.level - 1 && point.level % LevelsInRow != 1;
            way += fmt::format("{}{} {}", goesOn ? 'L' : 'M', X(point.level), Y(point.level, point.*share));
        }
        Add(R"(<path d="{}" fill="none" stroke="{}" stroke-width="1.5"/>)", way, color);
    }

    void Dot(const WinCurve::Point& point)
    {
        using enum Custom::Difficulty;
        Add(R"(<circle cx="{}" cy="{}" r="{}" fill="{}"/>)", X(point.level), Y(point.level, point.careful),
            point.difficulty == NORMAL ? 2.5 : 5,
            point.difficulty == NORMAL ? Careful
            : point.difficulty == HARD ? Hard
                                       : VeryHard);
    }

    template <class... Arguments> void Add(fmt::format_string<Arguments...> format, Arguments&&... arguments)
    {
        svg += fmt::format(format, std::forward<Arguments>(arguments)...) + '\n';
    }

private:
    static int X(int level) { return Left + (level - 1) % LevelsInRow * Step + Step / 2; }
    // The division by LevelsInRow drops the rest: level 101 with 50 % lies at 60 + 250 + 200 - 100
    // = 410.
    static int Y(int level, int share) { return Top + (level - 1) / LevelsInRow * RowDistance + Height - share * Height / 100; }
};

}

std::string WinCurve::ToSvg(const std::vector<Point>& points, int plays)
{
    using P = CurvePainter;
    // One row even without points, so that an empty picture still has its grid. Level 250 needs
    // 249 / 100 + 1 = 3.
    int rows = 1;
    for (const Point& point : points) rows = std::max(rows, (point.level - 1) / P::LevelsInRow + 1);

    P painter;
    painter.Add(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}" font-family="sans-serif" font-size="14">)",
                P::Left + P::LevelsInRow * P::Step + 20, P::Top + rows * P::RowDistance - 10);
    painter.Add(R"(<rect width="100%" height="100%" fill="#fffdf8"/>)");
    painter.Text(P::Left, 32, fmt::format("Wins by level, of {} plays", plays), "start");
    painter.Text(760, 32, "the careful player", "end", P::Careful);
    painter.Text(900, 32, "on a hard level", "end", P::Hard);
    painter.Text(1080, 32, "on a very hard one", "end", P::VeryHard);
    painter.Text(1260, 32, "the careless player", "end", P::Careless);
    for (int row = 0; row < rows; ++row) painter.Grid(row);
    painter.Line(points, &Point::careless, P::Careless);
    painter.Line(points, &Point::careful, P::Careful);
    for (const Point& point : points) painter.Dot(point);
    return painter.svg + "</svg>\n";
}
