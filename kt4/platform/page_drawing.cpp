// Texts have one byte a character, so a font is a table of 256 glyphs and widths: measuring is a sum, and all
// texts of one font go out as a single run.
#include "kt4/platform/page_drawing.h"

#include "kt4/base/text.h"
#include "kt4/platform/painter.h"
#include "kt4/platform/pictures.h"

#include <QGlyphRun>
#include <QGuiApplication>
#include <QImage>
#include <QRawFont>

#include <cmath>
#include <map>

namespace platform {

namespace {

constexpr double line_spacing = 1.25;  // of the size, in a text that wraps
constexpr double tightest = 0.94;      // of their widths: letters don't touch yet
constexpr double size_step = 0.25;     // of squeezed texts, so that few fonts are made

// Widths and ascent are those of size 1.
struct Typeface {
    QRawFont raw;
    std::array<quint32, 256> glyphs {};
    std::array<double, 256> widths {};
    double ascent = 0;

    double width(std::string_view text) const
    {
        double sum = 0;
        for (const unsigned char c : text)
            sum += widths[c];
        return sum;
    }
};

// Measured at size 1000 without hinting and divided by it, so that widths grow evenly with the
// size: a letter 556 wide there gets 0.556 and takes 5.56 points at size 10. Bold of family 0 is
// asked for as medium weight, with the bold bit taken out of the style.
Typeface make_typeface(int family, unsigned style)
{
    constexpr double large = 1000;
    const bool own_bold = family == 0 && (style & font_style::bold);
    QFont font = toolkit_font({.size = large,
        .medium = own_bold,
        .family = family,
        .style = own_bold ? style & ~font_style::bold : style});
    font.setHintingPreference(QFont::PreferNoHinting);
    Typeface face {QRawFont::fromFont(font)};
    face.ascent = face.raw.ascent() / large;
    for (std::size_t c = 0; c < face.glyphs.size(); ++c) {
        const char letter = c < ' ' ? ' ' : static_cast<char>(c);
        const auto glyphs = face.raw.glyphIndexesForString(QString::fromStdString(to_utf8({&letter, 1})));
        face.glyphs[c] = glyphs.value(0);
        face.widths[c] = face.raw.advancesForGlyphIndexes(glyphs).value(0).x() / large;
    }
    return face;
}

// Size and grey are not in the key, as one face serves them all. The reference stays good while
// other faces are added, because a std::map doesn't move its entries, but not once the map is
// cleared.
const Typeface& typeface(const PageFont& font)
{
    static std::map<std::pair<int, unsigned>, Typeface> known;
    // Tied to the empty map and not to the first call: a toolkit that ends clears the map, and a
    // later one needs the routine again.
    if (known.empty())
        qAddPostRoutine([] { known.clear(); });  // they end with the toolkit
    const std::pair key(font.family, font.style & ~font_style::underline);
    const auto found = known.find(key);
    return found != known.end() ? found->second : known[key] = make_typeface(key.first, key.second);
}

// At blanks and carriage returns; a word that is too long for a line is cut.
std::vector<std::string_view> wrapped(std::string_view text, const Typeface& face, double room)
{
    // The room is for size 1, so callers divide the box's width by the font's size. The lines are
    // views into the text.
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        std::size_t end = 0;
        // One character goes into a line even if it is wider than the room; without that the outer
        // loop might never end.
        for (double used = 0; end < text.size() && text[end] != '\r'; ++end)
            if ((used += face.widths[static_cast<unsigned char>(text[end])]) > room && end > 0)
                break;
        // The search starts at the character that no longer fits, so a blank just past the edge
        // counts too. With letters of width 1 and room 4, "ab cd" stops at the d, goes back to the
        // blank and gives "ab", then "cd".
        if (const std::size_t blank = text.rfind(' ', end);
            end < text.size() && text[end] != '\r' && blank != text.npos && blank > 0)
            end = blank;
        lines.push_back(text.substr(0, end));
        // One blank or carriage return goes with the break. Two returns in a row leave an empty
        // line, one at the very end adds none.
        text.remove_prefix(end + (end < text.size() && (text[end] == ' ' || text[end] == '\r')));
    }
    return lines;
}

QColor ink(int grey)
{
    return {grey, grey, grey};
}

class Drawing {
public:
    Drawing(QPainter& painter, double scale)
        : painter(painter)
        , scale(scale)
    {
    }

    void draw(const Page& page)
    {
        for (const PagePicture& picture : page.pictures)
            draw(picture);
        for (const bool black : {false, true})  // it covers grey
            for (const PageLine& line : page.lines)
                if ((line.grey == 0) == black)
                    draw(line);
        for (const PageBar& bar : page.bars)
            painter.fillRect(QRectF(at(bar.from), at(bar.to)), Qt::black);
        for (const PageText& text : page.texts)
            text.wraps ? set_lines(text) : set_line(text);
        // Runs follow in the order of PageFont, not of the page's texts, so the page's order
        // doesn't decide which of two overlapping fonts is on top.
        for (const auto& [font, run] : runs)
            draw(font, run);
    }

private:
    struct Run {
        QList<quint32> glyphs;
        QList<QPointF> places;
    };

    QPointF at(PagePoint point) const { return {point.x * scale, point.y * scale}; }

    // Without the fit flag a pixel of the picture takes one point, so 200 by 100 pixels cover 300
    // by 150 at scale 1.5, clipped to the box unless whole_size is set. With fit it is stretched
    // to the box, whatever its proportions.
    void draw(const PagePicture& picture)
    {
        const QImage image = QImage::fromData(
            reinterpret_cast<const uchar*>(picture.bytes.data()), static_cast<int>(picture.bytes.size()));
        const Rect& box = picture.box;
        const QRectF place(box.left * scale, box.top * scale, box.width() * scale, box.height() * scale);
        painter.save();
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        if (!(picture.flags & picture_flag::whole_size))
            painter.setClipRect(place, Qt::IntersectClip);
        painter.drawImage(
            picture.flags & picture_flag::fit ? place : QRectF(place.topLeft(), QSizeF(image.size()) * scale),
            image);
        painter.restore();
    }

    void draw(const PageLine& line)
    {
        painter.setPen(QPen(
            ink(line.grey), line.width * scale, line.dashed ? Qt::DashLine : Qt::SolidLine, Qt::FlatCap));
        painter.drawLine(at(line.from), at(line.to));
    }

    void draw(const PageFont& font, const Run& run)
    {
        // The size is set on a copy, as the cached face is shared. The places in the run are
        // scaled already, so the letters must be too.
        QRawFont raw = typeface(font).raw;
        raw.setPixelSize(font.size * scale);
        QGlyphRun glyphs;
        glyphs.setRawFont(raw);
        glyphs.setGlyphIndexes(run.glyphs);
        glyphs.setPositions(run.places);
        painter.setPen(ink(font.grey));
        painter.drawGlyphRun({}, glyphs);
    }

    void set_line(const PageText& text)
    {
        const Typeface& face = typeface(text.font);
        const double baseline = text.box.top + face.ascent * text.font.size;
        const double width = face.width(text.text) + text.digits_after * face.widths['0'];
        if (!text.squeezes || text.pitch || width * text.font.size <= text.box.width())
            return set(text, text.text, text.font, baseline, 1);
        PageFont font = text.font;
        // The largest size that fits at the tightest setting, rounded down to a step and not above
        // the wanted one. A text 12 wide at size 1, in a box of 100 at size 10, gives about 8.87,
        // so size 8.75, and is then tightened to 100 / 105 = 0.952. The baseline remains that of
        // the full size.
        const double largest = text.box.width() / (width * tightest);
        font.size = std::clamp(
            std::floor(largest / size_step) * size_step, size_step, std::max(font.size, size_step));
        set(text, text.text, font, baseline, std::min(1.0, text.box.width() / (width * font.size)));
    }

    void set_lines(const PageText& text)
    {
        const Typeface& face = typeface(text.font);
        PageFont font = text.font;
        // Worked out anew at each call, since font.size shrinks below: a box 40 high holds 2 lines
        // at size 12 (40 / 15) and 3 at 10.5 (40 / 13.125). Even a lower box gets one line.
        const auto room = [&] {
            return static_cast<std::size_t>(std::max(1.0, text.box.height() / (font.size * line_spacing)));
        };
        auto lines = wrapped(text.text, face, text.box.width() / font.size);
        // Smaller letters change both the breaks and the room, so each step wraps again. Lines
        // that still find no room are left out.
        while (text.squeezes && lines.size() > room() && font.size > size_step) {
            font.size -= size_step;
            lines = wrapped(text.text, face, text.box.width() / font.size);
        }
        for (std::size_t i = 0; i < std::min(lines.size(), room()); ++i)
            set(text, lines[i], font,
                text.box.top + font.size * (face.ascent + static_cast<double>(i) * line_spacing), 1);
    }

    void set(const PageText& text, std::string_view line, const PageFont& font, double baseline, double tight)
    {
        if (line.empty())
            return;
        const Typeface& face = typeface(font);
        const double unit = font.size * tight;
        // With a pitch the last letter counts by its own width: 4 characters at pitch 10, the last
        // 6 wide, take 36.
        const double width = text.pitch ? text.pitch * static_cast<double>(line.size() - 1)
                + face.width(line.substr(line.size() - 1)) * unit
                                        : face.width(line) * unit;
        // Never negative, so a text that is too long begins at the left edge, whatever its side,
        // and loses its end.
        const double spare
            = std::max(0.0, text.box.width() - width - text.digits_after * face.widths['0'] * unit);
        const double left = text.box.left
            + (text.side == PageText::Side::right         ? spare
                    : text.side == PageText::Side::centre ? spare / 2
                                                          : 0);
        Run& run = runs[font];
        double x = left;
        for (const unsigned char c : line) {
            // A squeezed text fills its box to the edge; half a point of tolerance keeps rounding
            // from dropping its last letter.
            if (x + face.widths[c] * unit > text.box.right + 0.5)
                break;
            run.glyphs.push_back(face.glyphs[c]);
            run.places.push_back(at({x, baseline}));
            x += text.pitch ? text.pitch : face.widths[c] * unit;
        }
        if (font.style & font_style::underline)
            draw(PageLine {{left, baseline + 1}, {x, baseline + 1}, font.size / 16, font.grey});
    }

    QPainter& painter;
    const double scale;
    std::map<PageFont, Run> runs;
};

}

double text_width(std::string_view text, const PageFont& font)
{
    return typeface(font).width(text) * font.size;
}

void draw_page(QPainter& painter, const Page& page, double scale)
{
    Drawing(painter, scale).draw(page);
}

void ScreenPainter::page(const Page& page, Point corner, double scale)
{
    // The paper is rounded to whole pixels and the marks are drawn from its corner. Both scales
    // apply to them: with 1.5 logical pixels to the point and 2 screen pixels to each of those, a
    // point takes 3.
    const QRect paper = on_screen({corner.y, corner.x, corner.y + static_cast<int>(page.paper.height * scale),
        corner.x + static_cast<int>(page.paper.width * scale)});
    painter_.save();
    painter_.setClipRect(paper, Qt::IntersectClip);
    painter_.fillRect(paper, Qt::white);
    painter_.translate(paper.topLeft());
    painter_.setRenderHint(QPainter::Antialiasing);
    draw_page(painter_, page, scale * scale_);
    painter_.restore();
}

void paint_page(Painter& painter, const Page& page, Point corner, double scale)
{
    if (auto* screen = dynamic_cast<ScreenPainter*>(&painter))
        screen->page(page, corner, scale);
}

bool save_page_picture(const Page& page, const std::string& png)
{
    constexpr double scale = 1.5;
    char words[][16] = {"norvo", "-platform", "offscreen"};
    char* arguments[] = {words[0], words[1], words[2]};
    int count = std::size(arguments);
    // Made just where no toolkit runs yet. It must end after the image and the painter, and before
    // the count and arguments that it refers to, so the order of these declarations matters.
    std::optional<QGuiApplication> toolkit;
    if (!qApp)
        toolkit.emplace(count, arguments);
    QImage image(QSize(page.paper.width, page.paper.height) * scale, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    draw_page(painter, page, scale);
    painter.end();
    return image.save(QString::fromStdString(png), "PNG");
}

}
