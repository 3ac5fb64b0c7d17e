#include "kt4/platform/painter.h"

#include "kt4/platform/toolkit_text.h"

#include <QFontInfo>
#include <QFontMetricsF>

#include <deque>

namespace platform {

static constexpr const char* family = "Roboto";

namespace {
struct Face {
    Font font;
    QFont toolkit;
    QFontMetricsF metrics;
};
}

static QFont make_font(Font font)
{
    QFont made(family);
    // Sizes between whole pixels are rounded: the screen's scale makes its own finer ones.
    made.setPixelSize(std::max(1, static_cast<int>(font.size + 0.5)));
    made.setWeight(font.medium ? QFont::Medium : QFont::Normal);
    made.setHintingPreference(QFont::PreferVerticalHinting);
    made.setStyleStrategy(
        static_cast<QFont::StyleStrategy>(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    return made;
}

static const Face& face(Font font)
{
    static std::deque<Face> faces;  // a deque: references to its elements stay good
    for (const Face& known : faces)
        if (known.font == font)
            return known;
    const QFont made = make_font(font);
    return faces.emplace_back(Face {font, made, QFontMetricsF(made)});
}

const QFont& toolkit_font(Font font)
{
    return face(font).toolkit;
}

bool fonts_present()
{
    return QFontInfo(make_font({})).exactMatch();
}

double TextMetrics::width(std::string_view text, Font font)
{
    return face(font).metrics.horizontalAdvance(to_toolkit(text));
}

double TextMetrics::ascent(Font font)
{
    return face(font).metrics.ascent();
}
double TextMetrics::descent(Font font)
{
    return face(font).metrics.descent();
}

// One cell for all: the widest letter of a font would make forms three times too wide.
Size TextMetrics::cell(Font)
{
    return {9, 23};
}

}
