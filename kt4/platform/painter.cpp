/*
 * Turns places in logical pixels into whole pixels of the screen and paints them with a QPainter.
 * Fills, frames, icons, pictures and clips share the rounding in on_screen(), while a text keeps
 * its fractional x and has just its baseline rounded. Clips form a stack whose first entry comes
 * from the constructor. What tell() is given is kept if it touches the current clip, until
 * take_told() hands the list over.
 */
#include "kt4/platform/painter.h"

#include "kt4/platform/toolkit_text.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <QPainterPath>

#include <cmath>

namespace platform {

ScreenPainter::ScreenPainter(QPainter& painter, double scale, Rect clip)
    : painter_(painter)
    , scale_(scale)
    , clips_ {clip}
{
    painter_.setClipRect(on_screen(clip));
}

// The painter's transform holds the screen's scale and the widget's corner, which may lie between
// pixels. Both are read first; then the inverse is set, so that the painter counts in bare screen
// pixels and on_screen() alone does the scaling. The clip is only remembered here, not set on the
// painter.
ScreenPainter::ScreenPainter(QPainter& painter, Rect clip)
    : painter_(painter)
    , scale_(painter.deviceTransform().m11())
    , origin_(painter.deviceTransform().dx(), painter.deviceTransform().dy())
    , clips_ {clip}
{
    painter_.setWorldTransform(painter.deviceTransform().inverted());
}

// Halves go up on both sides of zero, 2.5 to 3 and -2.5 to -2, so a shift by whole pixels doesn't
// change how an edge is rounded.
static int nearest(double value)
{
    return static_cast<int>(std::floor(value + 0.5));
}

// Edges are rounded, not widths, so that neighbours with a common edge meet without a gap or
// overlap: at scale 1.5, places from 0 to 1 and from 1 to 2 become pixels 0 to 2 and 2 to 3.
QRect ScreenPainter::on_screen(Rect place) const
{
    const int left = nearest(origin_.x() + place.left * scale_);
    const int top = nearest(origin_.y() + place.top * scale_);
    const int right = nearest(origin_.x() + place.right * scale_);
    const int bottom = nearest(origin_.y() + place.bottom * scale_);
    return {left, top, std::max(0, right - left), std::max(0, bottom - top)};
}

void ScreenPainter::fill(Rect place, Colour colour, int corner)
{
    const QRect area = on_screen(place);
    if (corner <= 0) {
        painter_.fillRect(area, QColor::fromRgba(colour));
        return;
    }
    painter_.setRenderHint(QPainter::Antialiasing, true);
    painter_.setPen(Qt::NoPen);
    painter_.setBrush(QColor::fromRgba(colour));
    painter_.drawRoundedRect(QRectF(area), corner * scale_, corner * scale_);
    painter_.setRenderHint(QPainter::Antialiasing, false);
}

void ScreenPainter::frame(Rect place, Colour colour, double width, int corner)
{
    const QRect area = on_screen(place);
    const int thick = std::max(1, nearest(width * scale_));
    const QColor ink = QColor::fromRgba(colour);
    if (corner <= 0) {
        // The sides run only between the top and bottom strips, so that a translucent colour isn't
        // laid on twice in the corners.
        const int inner = std::max(0, area.height() - 2 * thick);
        painter_.fillRect(area.left(), area.top(), area.width(), thick, ink);
        painter_.fillRect(area.left(), area.top() + thick + inner, area.width(), thick, ink);
        painter_.fillRect(area.left(), area.top() + thick, thick, inner, ink);
        painter_.fillRect(area.left() + area.width() - thick, area.top() + thick, thick, inner, ink);
        return;
    }
    // What lies between two rectangles is painted faster than a stroke with round corners.
    QPainterPath ring;
    const double radius = corner * scale_;
    // A path is filled by the odd-even rule, so the inner rectangle stays open. Its radius is
    // smaller by the thickness, which keeps the ring equally thick around the corners.
    ring.addRoundedRect(area, radius, radius);
    ring.addRoundedRect(area.adjusted(thick, thick, -thick, -thick), std::max(0.0, radius - thick),
        std::max(0.0, radius - thick));
    painter_.setRenderHint(QPainter::Antialiasing, true);
    painter_.fillPath(ring, ink);
    painter_.setRenderHint(QPainter::Antialiasing, false);
}

void ScreenPainter::line(Point from, Point to, Colour colour, double width)
{
    const int thick = std::max(1, nearest(width * scale_));
    const QColor ink = QColor::fromRgba(colour);
    // For a level or upright line this area has no height or no width; the thickness then goes
    // below or to the right of it.
    const QRect area = on_screen(
        {std::min(from.y, to.y), std::min(from.x, to.x), std::max(from.y, to.y), std::max(from.x, to.x)});
    if (from.y == to.y) {
        painter_.fillRect(area.left(), area.top(), area.width(), thick, ink);
    } else if (from.x == to.x) {
        painter_.fillRect(area.left(), area.top(), thick, area.height(), ink);
    } else {
        painter_.setRenderHint(QPainter::Antialiasing, true);
        painter_.setPen(QPen(ink, thick));
        painter_.drawLine(origin_ + QPointF(from.x, from.y) * scale_, origin_ + QPointF(to.x, to.y) * scale_);
        painter_.setRenderHint(QPainter::Antialiasing, false);
    }
}

double ScreenPainter::text(
    double x, double baseline, std::string_view text, Font font, Colour colour, double room)
{
    const QFont& face = toolkit_font(font);
    QString letters = to_toolkit(text);
    double width = TextMetrics::width(text, font);
    if (room > 0 && width > room) {
        const QFontMetricsF metrics(face);
        letters = metrics.elidedText(letters, Qt::ElideRight, room);
        width = metrics.horizontalAdvance(letters);
    }
    const QTransform before = painter_.worldTransform();
    // The baseline falls on a whole pixel. Scaling is left to the painter, so the font and the
    // returned width stay in logical pixels.
    painter_.translate(origin_.x() + x * scale_, nearest(origin_.y() + baseline * scale_));
    painter_.scale(scale_, scale_);
    painter_.setFont(face);
    painter_.setPen(QColor::fromRgba(colour));
    painter_.drawText(QPointF(0, 0), letters);
    painter_.setWorldTransform(before);
    return width;
}

void ScreenPainter::text(Rect place, std::string_view text, Font font, Colour colour, Align align)
{
    const double width = std::min<double>(TextMetrics::width(text, font), place.width());
    const double spare = place.width() - width;
    const double x = place.left + (align == Align::left ? 0 : align == Align::right ? spare : spare / 2);
    const double ascent = TextMetrics::ascent(font);
    // Centres the letters' full height: in a place 30 high, with ascent 12 and descent 4, the
    // baseline is 19 below the top, which leaves 7 free above and below.
    const double baseline = place.top + (place.height() + ascent - TextMetrics::descent(font)) / 2;
    // At least 1, because a room of 0 would mean no limit.
    this->text(x, baseline, text, font, colour, std::max(1, place.width()));
}

void ScreenPainter::icon(Icon icon, Rect place, Colour colour)
{
    paint_icon(painter_, icon, QRectF(on_screen(place)), colour);
}

Size picture_size(std::span<const std::byte> picture)
{
    QByteArray bytes = QByteArray::fromRawData(
        reinterpret_cast<const char*>(picture.data()), static_cast<qsizetype>(picture.size()));
    QBuffer buffer(&bytes);
    const QSize size = QImageReader(&buffer).size();
    return size.isValid() ? Size {size.width(), size.height()} : Size {};
}

void ScreenPainter::image(Rect place, std::span<const std::byte> png)
{
    const QImage picture
        = QImage::fromData(reinterpret_cast<const uchar*>(png.data()), static_cast<int>(png.size()));
    if (picture.isNull() || place.empty())
        return;
    const QRect area = on_screen(place);
    const QImage fitted = picture.scaled(area.size(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    painter_.drawImage(area.left() + (area.width() - fitted.width()) / 2,
        area.top() + (area.height() - fitted.height()) / 2, fitted);
}

void ScreenPainter::push_clip(Rect place)
{
    // Each entry is already cut to the one beneath, so an inner clip can't reach outside the outer
    // one, and pop_clip() need only set the last again.
    clips_.push_back(place.common(clips_.back()));
    painter_.setClipRect(on_screen(clips_.back()));
}

void ScreenPainter::pop_clip()
{
    // The constructor's clip stays, so clips_.back() is valid even after a pop too many.
    if (clips_.size() < 2)
        return;
    clips_.pop_back();
    painter_.setClipRect(on_screen(clips_.back()));
}

void ScreenPainter::tell(Shown shown)
{
    if (shown.place.touches(clips_.back()))
        told_.push_back(std::move(shown));
}

}
