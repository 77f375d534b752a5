/*
 * Shrinks pictures and lays them out on one white sheet. Save first measures all rows to learn the
 * sheet's size, then copies the pictures in. Pixel rows are stored from the bottom up, so it fills
 * the sheet from the highest index downwards.
 */
#include "tests/screens/ContactSheet.h"

#include "engine/store/Folders.h"

using namespace Engine;

Picture ContactSheet::Shrunk(const Picture& picture, int height)
{
    Picture small{picture.width * height / picture.height, height, {}};
    small.pixels.resize(size_t(small.width * height));
    Color32* to = small.pixels.data();
    const Color32* const from = picture.pixels.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < small.width; ++x)
        {
            int r = 0, g = 0, b = 0;
            for (int quarter = 0; quarter < 4; ++quarter)
            {
                // Each small pixel is the mean of four samples. From height 400 to 100, the row y
                // = 1 reads the rows 4 and 6.
                const int row = (2 * y + quarter / 2) * picture.height / (2 * height);
                const Color32& pixel = from[row * picture.width + (2 * x + quarter % 2) * picture.width / (2 * small.width)];
                r += pixel.r, g += pixel.g, b += pixel.b;
            }
            *to++ = {uint8_t(r / 4), uint8_t(g / 4), uint8_t(b / 4), 255};
        }
    return small;
}

void ContactSheet::Save(const std::vector<Row>& rows, const std::filesystem::path& file)
{
    constexpr int gap = 8;
    // A row must hold at least one picture, or there is no tallest to read.
    const auto heightOf = [](const Row& row) { return std::ranges::max_element(row, {}, &Picture::height)->height; };
    Picture sheet{0, gap, {}};
    for (const Row& row : rows)
    {
        int width = gap;
        // Two pictures 100 wide make 8 + 108 + 108 = 224.
        for (const Picture& picture : row) width += picture.width + gap;
        sheet.width = std::max(sheet.width, width);
        sheet.height += heightOf(row) + gap;
    }
    sheet.pixels.assign(size_t(sheet.width * sheet.height), {255, 255, 255, 255});
    int top = sheet.height - gap;
    for (const Row& row : rows)
    {
        int left = gap;
        for (const Picture& picture : row)
        {
            for (int y = 0; y < picture.height; ++y)
                std::copy_n(picture.pixels.data() + y * picture.width, picture.width,
                            sheet.pixels.data() + (top - picture.height + y) * sheet.width + left);
            left += picture.width + gap;
        }
        top -= heightOf(row) + gap;
    }
    WriteFile(file, sheet.ToPng());
}
