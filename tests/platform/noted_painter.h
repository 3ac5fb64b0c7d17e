// Notes what is painted instead of painting it.
#pragma once

#include "kt4/platform/desktop.h"
#include "kt4/platform/region.h"

#include <map>
#include <string>
#include <vector>

// Lets a test ask afterwards which texts, colours, fills and pictures were painted and what was
// told; frames, lines and icons leave no trace. Texts on a baseline go to texts in painting order,
// those in a box to sizes and, if too wide, to cut, and both kinds to inks.
class NotedPainter final : public platform::Painter {
public:
    struct Text {
        std::string text;
        int x;
        int baseline;
        platform::Font font;
    };

    void fill(Rect place, platform::Colour colour, int) override { fills.emplace_back(place, colour); }
    void frame(Rect, platform::Colour, double, int) override { }
    void line(Point, Point, platform::Colour, double) override { }
    double text(double x, double baseline, std::string_view text, platform::Font font,
        platform::Colour colour, double) override
    {
        // Positions are cut to whole numbers, so baselines 20.2 and 20.9 count as one line in
        // lines().
        texts.push_back({std::string(text), static_cast<int>(x), static_cast<int>(baseline), font});
        // A text painted twice keeps its last colour.
        inks[std::string(text)] = colour;
        return platform::TextMetrics::width(text, font);
    }
    void text(Rect place, std::string_view text, platform::Font font, platform::Colour colour,
        platform::Align) override
    {
        inks[std::string(text)] = colour;
        sizes[std::string(text)] = font.size;
        // Only the width is compared; a text that is too high for its box is not noted.
        if (platform::TextMetrics::width(text, font) > place.width())
            cut.emplace_back(text);
    }
    void icon(platform::Icon, Rect, platform::Colour) override { }
    void image(Rect place, std::span<const std::byte>) override
    {
        pictures.emplace_back(place, clips.back());
    }
    // Kept as given, not intersected with the clip around it.
    void push_clip(Rect place) override { clips.push_back(place); }
    // Needs a push before it: whole_plane at the bottom has to stay, as clip() and image() read
    // the last entry.
    void pop_clip() override { clips.pop_back(); }
    Rect clip() const override { return clips.back(); }
    void tell(platform::Shown shown) override { told.push_back(shown.value); }

    // The texts of each line, '/' between them.
    std::string lines() const
    {
        std::string all;
        // Texts a and b on baseline 10 and c on 24 give ab/c.
        for (std::size_t i = 0; i < texts.size(); ++i)
            all += (i && texts[i].baseline != texts[i - 1].baseline ? "/" : "") + texts[i].text;
        return all;
    }

    std::vector<std::pair<Rect, platform::Colour>> fills;
    std::vector<Text> texts;                       // those that stand on a baseline
    std::map<std::string, platform::Colour> inks;  // of all texts
    std::map<std::string, double> sizes;           // of those in a place of their own
    std::vector<std::string> cut;                  // of those in a place of their own
    std::vector<std::pair<Rect, Rect>> pictures;   // with their clips
    std::vector<Rect> clips {platform::whole_plane};
    std::vector<std::string> told;
};
