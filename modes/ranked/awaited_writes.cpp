/*
 * Lists a write's data type on the player manager and queues it; that same list tells whether an
 * answer is pending.
 */
#include "modes/ranked/awaited_writes.h"

#include "backend/manager_playfab.h"

void QueueAwaited(WriteKind kind, const WriteValues &values, Sending sending)
{
	Manager_Playfab &player = *Manager_Playfab::Instance();
	player.SendDataReturnStayList.emplace_back(kind.DataType);
	QueueWrite(kind, values);
	// An earlier request to send at once stays in force.
	player.ImmediateSendData |= sending == Sending::AtOnce;
}

bool IsAwaited(WriteKind kind)
{
	const Handle<Manager_Playfab> player = Manager_Playfab::Instance();
	return player && std::ranges::count(player->SendDataReturnStayList, kind.DataType) > 0;
}
