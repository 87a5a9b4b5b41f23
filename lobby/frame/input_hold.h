#pragma once
// Keeps the lobby's input locked for as long as it lives, whoever releases it meanwhile. Fades overlap, and the end
// of one must not let touches through to a window that another is taking away:
//
//     const InputHold hold;
//     co_await Seconds(kFade);

class InputHold {
public:
	InputHold();
	~InputHold(); // the last one releases the input
	InputHold(const InputHold &) = delete;
};

// While a window comes or goes. What opens by itself waits for the end, or the way back, which takes the last name off
// the path when it ends, would take that of the new window:
//     co_await While(AreWindowsMoving);
bool AreWindowsMoving();
