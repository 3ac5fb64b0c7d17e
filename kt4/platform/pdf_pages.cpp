/*
 * Paints pages into a PDF in memory and returns its bytes. Pages ties a buffer, the PDF writer and
 * a QPainter to one PagePainter, which next_page() hands out again for each page. finish() comes
 * last: it ends the painters, and next_page() has nothing to give after it.
 */
#include "kt4/platform/painter.h"
#include "kt4/platform/toolkit_text.h"

#include <QBuffer>
#include <QFontMetricsF>
#include <QPageSize>
#include <QPdfWriter>

namespace platform {

namespace {

// Fills and frames are inherited and still round, here to whole points. The inherited text in a
// box ends in the text() below, as that call is virtual.
class PagePainter final : public ScreenPainter {
public:
    using ScreenPainter::ScreenPainter;
    using ScreenPainter::text;

    // Large letters without hinting, scaled down, keep their true shapes; and the text gets exactly the width
    // that it was measured with.
    double text(
        double x, double baseline, std::string_view text, Font font, Colour colour, double room) override
    {
        constexpr int large = 1000;
        QFont face = toolkit_font(font);
        // At pixel size 12 this is 0.012. Letter space and room are divided by it, so that they
        // come out right once the painter scales down.
        const double scale = face.pixelSize() / double {large};
        face.setPixelSize(large);
        face.setLetterSpacing(QFont::AbsoluteSpacing, font.letter_space / scale);
        face.setHintingPreference(QFont::PreferNoHinting);
        const QFontMetricsF metrics(face);
        QString letters = to_toolkit(text);
        double width = TextMetrics::width(text, font);
        if (room > 0 && width > room) {
            letters = metrics.elidedText(letters, Qt::ElideRight, room / scale);
            width = metrics.horizontalAdvance(letters) * scale;
        }
        const double large_width = metrics.horizontalAdvance(letters);
        if (large_width <= 0)
            return 0;
        painter_.save();
        painter_.translate(x, baseline);
        // Across, the scale is bent to meet the measured width: 60 measured against 5100 large
        // gives 0.01176 instead of 0.012.
        painter_.scale(width / large_width, scale);
        painter_.setFont(face);
        painter_.setPen(QColor::fromRgba(colour));
        painter_.drawText(QPointF(0, 0), letters);
        painter_.restore();
        return width;
    }

    // With all its points: printers show more of them than a screen.
    void image(Rect place, std::span<const std::byte> bytes) override
    {
        const QImage picture
            = QImage::fromData(reinterpret_cast<const uchar*>(bytes.data()), static_cast<int>(bytes.size()));
        const QSizeF size = QSizeF(picture.size()).scaled(place.width(), place.height(), Qt::KeepAspectRatio);
        const QPointF corner(place.left + (place.width() - size.width()) / 2,
            place.top + (place.height() - size.height()) / 2);
        if (!picture.isNull() && !place.empty())
            painter_.drawImage(QRectF(corner, size), picture);
    }

    void tell(Shown) override { }  // nobody looks at a page through its list
};

class Pages final : public PdfPages {
public:
    Pages(Size page, std::string_view title)
        : writer(&buffer)
    {
        constexpr int points_an_inch = 72;
        buffer.open(QIODevice::WriteOnly);
        // One unit of the writer is now one point, which is why the painter below gets scale 1.
        writer.setResolution(points_an_inch);
        writer.setPageSize(
            QPageSize(QSizeF(page.width, page.height), QPageSize::Point, {}, QPageSize::ExactMatch));
        writer.setPageMargins({0, 0, 0, 0});
        writer.setTitle(to_toolkit(title));
        toolkit.begin(&writer);
        painter.emplace(toolkit, 1.0, Rect {0, 0, page.height, page.width});
    }

    Painter& next_page() override
    {
        // The writer has its first page from the start, so only later calls begin a new one.
        if (std::exchange(begun, true))
            writer.newPage();
        return *painter;
    }

    std::string finish() override
    {
        // PagePainter refers to the QPainter, so it goes first. Ending the QPainter completes the
        // PDF, and the buffer may be read only then.
        painter.reset();
        toolkit.end();
        return buffer.data().toStdString();
    }

private:
    QBuffer buffer;
    QPdfWriter writer;
    QPainter toolkit;
    std::optional<PagePainter> painter;
    bool begun = false;
};

}

std::unique_ptr<PdfPages> PdfPages::begin(Size page, std::string_view title)
{
    return std::make_unique<Pages>(page, title);
}

}
