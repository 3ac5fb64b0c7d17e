// The queue between the toolkit and the program: handlers put events in, next_event() takes them out.
#pragma once

#include "kt4/platform/desktop.h"

namespace platform {

void enqueue(Event event);
// Drops what a destroyed window still has in the queue; what was typed ahead stays for the next one.
void forget(const Window* window);

// Keeps the screen alive until `done`: for menus and dialogs of the toolkit. Events of the program stay
// queued.
void wait_until(const std::function<bool()>& done);

// For a sign that comes up in the middle of a call: the screen lives, and none of the program's code runs.
bool take_event_of(const Window& window, Event& event);
void let_menus_rest(bool rest);

void open_queue();
void close_queue();

}
