// An answer that meets later changes is merged with them, which is right for counters and a guess for the rest;
// a refused write may have been built upon. So after either the stored records are taken whole, as soon as
// nobody is looking at them.

#include "backend/agreement.h"
#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "lobby/frame/manager_ui.h"
#include "services/player_data.h"
#include "specs/ship_list.h"

void Manager_Playfab::OweCredit(const std::string &name)
{
	SettleCredit(name);
	OwedCreditList.push_back(name);
}

void Manager_Playfab::SettleCredit(const std::string &name) { std::erase(OwedCreditList, name); }

bool Manager_Playfab::IsQuiet() const
{
	const Handle<Manager_UI> &lobby = Manager_UI::Instance();
	const bool atHome = lobby ? lobby->CurrentWindow == "Lobby" && !lobby->IsInputLocked() : !Manager_UI_Loading::Instance();
	return atHome && !m_SigningOut && !(Manager_Ad::Instance() && Manager_Ad::Instance()->isAds) && ShouldRecordsAgree();
}

// From the end of the load on.
Routine Manager_Playfab::HealRecords()
{
	constexpr double kRetrySeconds = 2;
	for(;; co_await RealSeconds(kRetrySeconds)) {
		co_await Until([this] { return RecordsInDoubt && IsQuiet(); });
		// What the player does while the records are on their way makes them old.
		auto take = [self = Handle<Manager_Playfab>(this), calls = m_CallsQueued](const DataMap &stored) {
			if(self && self->IsQuiet() && self->m_CallsQueued == calls)
				self->TakeStoredRecords(stored);
		};
		BackEnd().GetReadOnlyData(KeysOfAllRecords(), {take, [](const ServiceError &) {}});
	}
}

// In place and by id: whoever holds a record sees the true values, and fields that are never stored stay.
void Manager_Playfab::TakeStoredRecords(const DataMap &stored)
{
	RecordsInDoubt = false;
	const PlayerRecords truth = ReadStoredRecords(stored, *this);
	for(const StoredRecord &record : StoredRecords())
		MergeRecord(record, *this, nullptr, truth);
	m_PlayerIcon = truth.m_PlayerIcon;
	CalculateShips();
	if(const Handle<Manager_UI> &lobby = Manager_UI::Instance()) {
		lobby->ResourceRefresh();
		lobby->PlayerRefresh();
		lobby->LobbyUIOBjSetting();
		lobby->RedDotSetting();
	}
	TrueRecordsView::Run();
}
