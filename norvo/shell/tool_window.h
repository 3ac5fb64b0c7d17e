// A window about the program itself, which stays open beside the work. There is one of each kind at most.
#pragma once

#include "kt4/windows/window.h"

#include <memory>

namespace norvo {

class ToolWindow {
public:
    virtual ~ToolWindow() = default;

protected:
    explicit ToolWindow(Code help)
        : help(help)
    {
    }

    virtual void install() { }  // while the window opens: rules and sources
    virtual void opened() = 0;
    virtual void pressed(Code object, int value, bool chosen) = 0;
    virtual void each_second() { }

    Window* window = nullptr;
    WMRecord* record = nullptr;

private:
    friend void open_tool_window(int descriptor, const std::string& title, std::unique_ptr<ToolWindow> tool);
    friend void close_tool_windows();
    static std::int32_t proc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

    const Code help;  // the page that F1 shows
};

// One that is open is closed first.
void open_tool_window(int descriptor, const std::string& title, std::unique_ptr<ToolWindow> tool);
void close_tool_windows();

}
