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
