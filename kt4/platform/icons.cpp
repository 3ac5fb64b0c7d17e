/*
 * Draws the program's icons as vector strokes, so that one description serves for all sizes.
 * strokes() gives the shape in a fixed box, and paint_icon() moves and scales the painter until
 * that box fits the wanted place, then draws the shape with a round pen. The painter's state is
 * saved before and restored after, so the caller's pen, brush and transformation survive.
 */
#include "kt4/platform/painter.h"

#include <QPainterPath>

namespace platform {

// All icons are drawn in a box of 16 by 16.
static QPainterPath strokes(Icon icon)
{
    QPainterPath path;
    // Adds an open line through the points. The list must not be empty, since its first point is
    // read unchecked.
    const auto run = [&path](std::initializer_list<QPointF> points) {
        path.moveTo(*points.begin());
        for (const QPointF& point : points)
            path.lineTo(point);
    };
    switch (icon) {
    case Icon::close:
        run({{3.5, 3.5}, {12.5, 12.5}});
        run({{12.5, 3.5}, {3.5, 12.5}});
        break;
    case Icon::search:
        // On the diagonal the circle ends at about 6.8 + 4.2 * 0.71 = 9.8, so the handle that
        // begins at 10 touches it.
        path.addEllipse(QPointF(6.8, 6.8), 4.2, 4.2);
        run({{10, 10}, {13.6, 13.6}});
        break;
    case Icon::arrow_down:
        run({{4, 6}, {8, 10}, {12, 6}});
        break;
    case Icon::arrow_up:
        run({{4, 10}, {8, 6}, {12, 10}});
        break;
    case Icon::arrow_left:
        run({{10, 4}, {6, 8}, {10, 12}});
        break;
    case Icon::arrow_right:
        run({{6, 4}, {10, 8}, {6, 12}});
        break;
    case Icon::check:
        run({{3.2, 8.4}, {6.6, 11.8}, {12.8, 4.6}});
        break;
    case Icon::calendar:
        path.addRoundedRect(QRectF(2.5, 3.5, 11, 10), 1.5, 1.5);
        run({{2.5, 6.5}, {13.5, 6.5}});
        run({{5.5, 2}, {5.5, 4.5}});
        run({{10.5, 2}, {10.5, 4.5}});
        break;
    case Icon::warning:
        run({{8, 2.2}, {14.4, 13.4}, {1.6, 13.4}, {8, 2.2}});
        run({{8, 6.4}, {8, 9.6}});
        // So short a line shows as a dot, because the pen has round caps.
        run({{8, 11.5}, {8, 11.6}});
        break;
    case Icon::question:
        path.addEllipse(QPointF(8, 8), 6.4, 6.4);
        path.moveTo(6.1, 6.4);
        // The first curve is the arch from left to right, the second leads back to the middle and
        // down to the stem's end.
        path.cubicTo(6.1, 3.9, 9.9, 3.9, 9.9, 6.4);
        path.cubicTo(9.9, 7.8, 8, 7.7, 8, 9.3);
        run({{8, 11.4}, {8, 11.5}});
        break;
    case Icon::info:
        path.addEllipse(QPointF(8, 8), 6.4, 6.4);
        run({{8, 7.4}, {8, 11.4}});
        run({{8, 4.8}, {8, 4.9}});
        break;
    case Icon::logo:
        run({{4.8, 11.8}, {4.8, 4.2}, {11.2, 11.8}, {11.2, 4.2}});
        break;
    }
    return path;
}

void paint_icon(QPainter& painter, Icon icon, const QRectF& place, Colour colour)
{
    // The icon stays square and centred: a place of 40 by 20 gives a side of 20, a shift of 10 to
    // the right and a scale of 1.25.
    const double side = std::min(place.width(), place.height());
    const QColor ink = QColor::fromRgba(colour);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing, true);
    painter.translate(place.left() + (place.width() - side) / 2, place.top() + (place.height() - side) / 2);
    painter.scale(side / 16, side / 16);
    // The logo is a filled tile with its strokes in white on top, so the tile must be painted
    // first.
    if (icon == Icon::logo) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(ink);
        painter.drawRoundedRect(QRectF(0.5, 0.5, 15, 15), 3.5, 3.5);
    }
    painter.setBrush(Qt::NoBrush);
    // The widths count in units of the box and grow with the icon: 1.4 becomes 2.8 at a side of
    // 32.
    painter.setPen(QPen(icon == Icon::logo ? QColor(Qt::white) : ink, icon == Icon::logo ? 2 : 1.4,
        Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPath(strokes(icon));
    painter.restore();
}

}
