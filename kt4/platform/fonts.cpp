#include "kt4/platform/painter.h"

#include "kt4/platform/toolkit_text.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <QFontMetricsF>

#include <array>
#include <deque>
#include <functional>
#include <string>

namespace platform {

static constexpr const char* own_family = "Roboto";

namespace {
struct Measured {
    std::string text;
    double width = 0;
};

struct Face {
    Font font;
    QFont toolkit;
    QFontMetricsF metrics;
    // A letter that is typed has its text and the field's label measured several times, a page its rows.
    std::array<Measured, 64> measured {};
};
}

// The first is the program's own.
static std::vector<QString>& families()
{
    static std::vector<QString> names {own_family};
    return names;
}

int font_family(std::string_view name)
{
    std::vector<QString>& names = families();
    const QString wanted = to_toolkit(name);
    for (std::size_t i = 0; i < names.size(); ++i)
        if (names[i].compare(wanted, Qt::CaseInsensitive) == 0)
            return static_cast<int>(i);
    names.push_back(wanted);
    return static_cast<int>(names.size()) - 1;
}

static const QString& name_of(int family)
{
    const auto place = static_cast<std::size_t>(family);
    return place < families().size() ? families()[place] : families().front();
}

std::string font_family_name(int family)
{
    return name_of(family).toStdString();
}

bool font_is_installed(std::string_view name)
{
    return QFontDatabase::hasFamily(to_toolkit(name));
}

// The desktop itself knows what stands for most fonts that are missing, but not for these. Looking takes
// long; the program doesn't start without its own.
static QString family_or_like(int family)
{
    const QString& name = name_of(family);
    if (family == 0 || QFontDatabase::hasFamily(name))
        return name;
    if (name == u"Monaco")
        return QStringLiteral("monospace");
    const bool unknown
        = name == u"Geneva" || name == u"Lucida Grande" || name == u"Vellora" || name == u"Dorlin";
    return unknown ? QString(own_family) : name;
}

static QFont make_font(Font font)
{
    QFont made(family_or_like(font.family));
    // Sizes between whole pixels are rounded: the screen's scale makes its own finer ones.
    made.setPixelSize(std::max(1, static_cast<int>(font.size + 0.5)));
    made.setWeight(font.style & font_style::bold ? QFont::Bold : font.medium ? QFont::Medium : QFont::Normal);
    made.setItalic(font.style & font_style::italic);
    made.setUnderline(font.style & font_style::underline);
    made.setLetterSpacing(QFont::AbsoluteSpacing, font.letter_space);
    made.setHintingPreference(QFont::PreferVerticalHinting);
    made.setStyleStrategy(
        static_cast<QFont::StyleStrategy>(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    return made;
}

static Face& face(Font font)
{
    static std::deque<Face> faces;  // a deque: references to its elements stay good
    for (Face& known : faces)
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
    Face& its = face(font);
    Measured& last = its.measured[std::hash<std::string_view> {}(text) % its.measured.size()];
    if (last.text != text)
        last = {std::string(text), its.metrics.horizontalAdvance(to_toolkit(text))};
    return last.width;
}

double TextMetrics::ascent(Font font)
{
    return face(font).metrics.ascent();
}
double TextMetrics::descent(Font font)
{
    return face(font).metrics.descent();
}
double TextMetrics::leading(Font font)
{
    return face(font).metrics.leading();
}

}
