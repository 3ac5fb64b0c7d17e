/*
 * Keeps the open tool windows in a map by descriptor, which owns their objects, and passes the
 * window messages on to them. open_tool_window enters the object before it creates the window,
 * because proc finds its object through the map. A message for a window without an entry is
 * answered with 0.
 */
#include "norvo/shell/tool_window.h"

#include "norvo/cards/help.h"

#include <map>

namespace norvo {

static std::map<std::intptr_t, std::unique_ptr<ToolWindow>> tools;  // by their descriptors

std::int32_t ToolWindow::proc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    constexpr int a_second = 60;
    const auto found = tools.find(record_owner(record));
    if (found == tools.end())
        return 0;
    ToolWindow& tool = *found->second;
    tool.window = window;
    tool.record = record;
    if (message == WMMessage::open_layout) {
        tool.install();
    } else if (message == WMMessage::set && object == 0) {
        tool.opened();
        MDStartTimer(window, 0, a_second, TimerRuns::again_and_again);
    } else if (message == WMMessage::activate) {
        checosa_help_id = data ? tool.help : 0;
    } else if (message == WMMessage::timer) {
        tool.each_second();
    } else if (message == WMMessage::action) {
        tool.pressed(object, static_cast<int>(data), parameter != 0);
    } else if (message == WMMessage::closed) {
        // Another window may have set its own help page since; that one is left alone.
        if (checosa_help_id == tool.help)
            checosa_help_id = 0;
        // This destroys the object, so tool mustn't be used after it.
        tools.erase(found);
    }
    return 0;
}

void open_tool_window(int descriptor, const std::string& title, std::unique_ptr<ToolWindow> tool)
{
    if (const auto open = tools.find(descriptor); open != tools.end())
        WMDisposeWindow(nullptr, open->second->record);
    tools[descriptor] = std::move(tool);
    if (!WPU_NewWindow({.flags = platform::window_flag::closable, .descriptor = descriptor, .title = title},
            ToolWindow::proc, descriptor))
        tools.erase(descriptor);
}

void close_tool_windows()
{
    while (!tools.empty()) {
        // Taken out of the map first, so the loop ends whatever the window does on closing. The
        // local handle keeps the object alive until WMDisposeWindow returns.
        const auto tool = tools.extract(tools.begin());
        WMDisposeWindow(nullptr, tool.mapped()->record);
    }
}

}
