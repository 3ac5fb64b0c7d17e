// A program window on the desk: a shadow, a frame with the title bar, and a canvas that shows the kept
// picture.
#pragma once

#include "kt4/platform/desktop.h"

#include <QImage>
#include <QPointer>
#include <QWidget>

namespace platform {

class DeskWindow;

inline constexpr int title_height = 30;

bool is_blocked(const DeskWindow* window);  // by a modal window that waits
// A click on `window` (none: on the desk) while a modal window waits brings that one forward. True: refused.
bool refuse_click(const DeskWindow* window);

// Shows the kept picture and turns what happens on it into events.
class Canvas final : public QWidget {
public:
    Canvas(QWidget* parent, DeskWindow& owner);
    DeskWindow& owner() { return owner_; }
    QImage& picture();  // of the right size and scale; what was there is kept

protected:
    bool event(QEvent* event) override;
    bool focusNextPrevChild(bool) override { return false; }
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* key) override;
    void inputMethodEvent(QInputMethodEvent* input) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
    void mousePressEvent(QMouseEvent* mouse) override;
    void mouseDoubleClickEvent(QMouseEvent* mouse) override;
    void mouseReleaseEvent(QMouseEvent* mouse) override;
    void mouseMoveEvent(QMouseEvent* mouse) override;
    void wheelEvent(QWheelEvent* wheel) override;

private:
    void press(const QMouseEvent& mouse, int clicks);

    DeskWindow& owner_;
    QImage picture_;
    double scale_ = 1;
    int wheel_rest_ = 0;
};

// The title bar and the border; dragging them moves the window or changes its size.
class Frame final : public QWidget {
public:
    Frame(QWidget* desk, DeskWindow& owner);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* mouse) override;
    void mouseReleaseEvent(QMouseEvent* mouse) override;
    void mouseMoveEvent(QMouseEvent* mouse) override;
    void mouseDoubleClickEvent(QMouseEvent* mouse) override;
    void leaveEvent(QEvent* event) override;

private:
    enum Grip { none = 0, left = 1, right = 2, top = 4, bottom = 8, title = 16, close = 32 };
    int grip_at(QPoint at) const;
    QRect close_box() const;
    void show_cursor(int grip);

    DeskWindow& owner_;
    int dragged_ = none;
    int hovered_ = none;
    QPoint drag_from_;
    Rect drag_content_;
    Rect before_zoom_;
};

class Shadow final : public QWidget {
public:
    Shadow(QWidget* desk, const DeskWindow& owner);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    const DeskWindow& owner_;
};

class DeskWindow final : public Window {
public:
    DeskWindow(std::string title, Rect content, Layer layer, unsigned flags);
    ~DeskWindow() override;

    Rect content() const override { return content_; }
    void set_content(Rect place) override;
    void set_title(std::string title) override;
    std::string title() const override { return title_; }
    void set_size_limits(Size smallest, Size largest) override;
    void show(bool visible) override;
    bool visible() const override { return visible_; }
    void to_front() override;
    bool active() const override;
    void draw(Rect clip, const std::function<void(Painter&)>& paint) override;
    void draw_over(Rect clip, const std::function<void(Painter&)>& paint) override;
    void flush() override;
    void set_caret(Rect place) override;
    void set_cursor(bool text) override;
    const std::vector<Shown>& shown() const override;

    Layer layer() const { return layer_; }
    bool has(unsigned flag) const { return flags_ & flag; }
    bool framed() const { return !has(window_flag::no_title); }
    Rect outside() const;  // with title bar and border
    Rect caret() const { return caret_; }
    bool wants(char32_t access_letter) const;

    // What the user does with the mouse: events tell the program.
    void click_to_front();
    void drag_to(Rect content);
    void drag_edges(Rect content, Point way, bool left, bool top, bool right, bool bottom);

    void place_widgets();
    void raise_in_layer();
    void take_keyboard();
    void repaint_frame();

private:
    static void dim_behind_modal();
    bool paint_picture(Rect clip, const std::function<void(Painter&)>& paint, std::vector<Shown>& told);
    void merge_shown(Rect clip, std::vector<Shown> told);
    bool cut_off_or_covered(const Shown& thing) const;

    std::string title_;
    Rect content_;
    Layer layer_;
    unsigned flags_;
    Size smallest_ {80, 40};
    Size largest_ {32000, 32000};
    bool visible_ = false;
    Rect caret_;
    mutable std::vector<Shown> shown_;
    QPointer<Shadow> shadow_;  // the widgets die with the desk if the program leaves them to it
    QPointer<Frame> frame_;
    QPointer<Canvas> canvas_;
};

}
