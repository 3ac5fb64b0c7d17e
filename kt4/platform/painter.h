// The painter on a picture or a widget: every edge falls on a whole pixel of the screen, so that painting a
// part gives the same picture as painting all.
#pragma once

#include "kt4/platform/desktop.h"

#include <QFont>
#include <QPainter>

namespace platform {

struct Page;

const QFont& toolkit_font(Font font);
bool fonts_present();

class ScreenPainter : public Painter {
public:
    // On a picture of `scale` screen pixels per logical one.
    ScreenPainter(QPainter& painter, double scale, Rect clip);
    // On a widget, inside its paint event, wherever its corner lies between the screen's pixels.
    ScreenPainter(QPainter& painter, Rect clip);

    void fill(Rect place, Colour colour, int corner = 0) override;
    void frame(Rect place, Colour colour, double width = 1, int corner = 0) override;
    void line(Point from, Point to, Colour colour, double width = 1) override;
    double text(
        double x, double baseline, std::string_view text, Font font, Colour colour, double room = 0) override;
    void text(Rect place, std::string_view text, Font font, Colour colour, Align align) override;
    void icon(Icon icon, Rect place, Colour colour) override;
    void image(Rect place, std::span<const std::byte> png) override;
    void push_clip(Rect place) override;
    void pop_clip() override;
    Rect clip() const override { return clips_.back(); }
    void tell(Shown shown) override;

    void page(const Page& page, Point corner, double scale);

    QRect on_screen(Rect place) const;
    std::vector<Shown> take_told() { return std::move(told_); }

protected:
    QPainter& painter_;

private:
    double scale_;
    QPointF origin_;
    std::vector<Rect> clips_;
    std::vector<Shown> told_;
};

void paint_icon(QPainter& painter, Icon icon, const QRectF& place, Colour colour);

}
