// Consents, the end of an account, and the player's name.

#include "backend/game_client.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "core/kit/tween_ui.h"
#include "engine/data/json.h"
#include "engine/platform/platform.h"
#include "rules/player_name.h"

namespace {

constexpr float kFade = 0.15f;
// m_TermsRows must hold at least this many rows, since the loops index it without a check.
constexpr int kConsents = 3;
constexpr Color kReady{0, 0.827451f, 1, 0.8f}, kNotReady{1, 1, 1, 0.2f};
constexpr Color kGoodName{1, 1, 1, 1}, kBadName{0.89f, 0.41f, 0.35f, 1};

// By language: Korean, and everybody else.
constexpr const char *kTermsPages[2][2] = {{"pages/terms_kor.html", "pages/terms_eng.html"},
                                           {"pages/privacy_kor.html", "pages/privacy_eng.html"}};

struct ProposeParameter {
	bool Propose = false;
};

} // namespace

RECORD(ProposeParameter, Propose)

// --- Consents: two that the game needs, and messages at night.

bool &Manager_UI_Opening::Consent(int row)
{
	// Hands out a reference, so flipping it writes straight into the client's record. Every row
	// other than 0 and 1 yields the third consent.
	Terms &terms = Client().m_Terms;
	return row == 0 ? terms.Value01 : row == 1 ? terms.Value02 : terms.Value03;
}

void Manager_UI_Opening::SetTerms()
{
	for(int row = 0; row < kConsents; row++)
		ShowConsent(row);
	RefreshTermsButton();
}

// The old mark grows and fades, the new one takes its place.
void Manager_UI_Opening::ShowConsent(int row)
{
	// Draws the consent as it stands now, so the value has to be flipped before the call. The old
	// mark is gone after 0.3 s; the new one starts at 0.15 s, halfway through, and is full at the
	// same moment.
	constexpr Vec3 kGrown(1.4f), kShrunk(0.8f), kSmall(0.5f), kFull(1);
	const bool given = Consent(row);
	Handle<Image> leaves = m_TermsRows[size_t(row)]->Find<Image>(given ? "Mark_Off" : "Mark_On");
	Handle<Image> comes = m_TermsRows[size_t(row)]->Find<Image>(given ? "Mark_On" : "Mark_Off");
	m_TweenUI->SetTweenAlpha(leaves, true, 1, 0, 0, 2 * kFade);
	m_TweenUI->SetTweenSize(&leaves->GetObject(), true, kFull, kGrown, 0, kFade);
	m_TweenUI->SetTweenSize(&leaves->GetObject(), false, kGrown, kShrunk, kFade, kFade);
	m_TweenUI->SetTweenAlpha(comes, true, 0, 1, kFade, kFade);
	m_TweenUI->SetTweenSize(&comes->GetObject(), true, kSmall, kFull, kFade, kFade);
}

void Manager_UI_Opening::RefreshTermsButton()
{
	// The third consent is optional and doesn't hold the button back.
	const bool ready = Consent(0) && Consent(1);
	m_TermsComplete->SetTouchable(ready);
	m_TweenUI->SetTweenColor(m_TermsComplete, false, m_TermsComplete->GetColor(), ready ? kReady : kNotReady, 0, kFade);
}

void Manager_UI_Opening::SelectTerms(Obj button)
{
	if(button == Obj(&m_TermsComplete->GetObject())) {
		Client().Firebase_CustomEvent("Accept_Term");
		Client().TermsClear();
		ClosePanel(*m_TermsGroup);
		if(NameLetters(Client().m_PlayerName) < kShortestName)
			StartRoutine(PlayNameSetting());
		else
			Join();
		return;
	}
	const bool all = button->GetName() == "SelectAll";
	// Select-all only adds: with the first and third given, it flips the second alone, and another
	// tap changes no consent. A row's own button flips that row either way.
	for(int row = 0; row < kConsents; row++)
		if(all ? !Consent(row) : button->IsBelow(m_TermsRows[size_t(row)])) {
			Consent(row) = !Consent(row);
			ShowConsent(row);
		}
	if(all)
		StartRoutine(SelectTermsAlarm());
	RefreshTermsButton();
}

// The bars stand on end in the middle of the screen, one reaching to each side, and open to their full width.
Routine Manager_UI_Opening::SelectTermsAlarm()
{
	constexpr float kWidth = 118;
	const float length = GetObject().Layout()->GetSize().x / 2;
	auto show = [&](bool shown) {
		// One lambda serves both ways: opening takes the width from 0 to 118, closing from 118 to
		// 0.
		const float from = shown ? 0 : 1, to = shown ? 1 : 0;
		for(const Handle<Image> &bar : m_TermAlarmBG) {
			m_TweenUI->SetTweenAlpha(bar, true, from, to, 0, kFade);
			m_TweenUI->SetTweenSize(&bar->GetObject(), true, Vec2(kWidth * from, length), Vec2(kWidth * to, length), 0, kFade);
		}
		m_TweenUI->SetTweenAlpha(m_TermsAlarm, true, from, to, 0, kFade);
	};
	show(true);
	// Counted from the start of the opening, so the notice stands fully open for about 0.85 s.
	co_await RealSeconds(1);
	show(false);
}

void Manager_UI_Opening::SelectTermsInfo(Obj button)
{
	// Only the first two consents have a page; a button in the third row opens nothing.
	for(size_t row = 0; row < std::size(kTermsPages); row++)
		if(button->IsBelow(m_TermsRows[row]))
			OpenLink(kTermsPages[row][Client().OptionData.m_Language == "Kor" ? 0 : 1]);
}

// --- The end of an account

void Manager_UI_Opening::SelectDeleteAccount(Obj button)
{
	// Agree withdraws the deletion: the local record and the server call both get false, and the
	// player goes on. Any other button leaves the proposal standing and signs out.
	if(button->GetName() != "Agree") {
		m_DeleteAccountGroup->SetReceivesTouches(false); // the choice is made
		return Client().SignOut();
	}
	ClosePanel(*m_DeleteAccountGroup);
	Client().m_AccountInfo.SetDeletePropose(false, World::Get().Clock.UtcNow());
	Client().SetCloudScript("DeleteAccountPropose", ToJson(ProposeParameter{false}));
	Join();
}

// --- The name. There is no way past it.

Routine Manager_UI_Opening::PlayNameSetting()
{
	ShowPanel(*m_NameSetting, true);
	if(!IsPhone()) // there it would bring up the keyboard
		m_NameInput->Focus();
	m_TweenUI->SetTweenAlpha(m_NameSetting, true, 0, 1, 0, 0.3f);
	co_await RealSeconds(0.3);
	co_await NextFrame();
	// The loop watches the client's name, not the typed text. SetName only hands the text over, so
	// the panel stays until m_PlayerName itself is long enough.
	for(; NameLetters(Client().m_PlayerName) < kShortestName; co_await NextFrame())
		RefreshName();
	m_NameInput->Leave();
	ClosePanel(*m_NameSetting);
	co_await RealSeconds(1);
	co_await NextFrame();
	// A message that is still up holds back the change that Join starts.
	co_await While([] { return Client().isAlarm; });
	Join();
}

void Manager_UI_Opening::RefreshName()
{
	const std::string &name = m_NameInput->GetText();
	const bool good = CheckName(name) == NameFault::None;
	m_NameInputByte = NameSize(name);
	m_NameCapacyty->SetText(std::to_string(m_NameInputByte) + " / 16Byte");
	m_NameCapacyty->SetColor(good ? kGoodName : kBadName);
	m_NameSettingButton->SetColor(good ? kReady : kNotReady);
}

void Manager_UI_Opening::SetName()
{
	// Checked again here because RefreshName only recolours the button for a bad name and doesn't
	// disable it. A null warning lets the name through.
	const std::string &name = m_NameInput->GetText();
	if(const char *warning = WarningAbout(CheckName(name)))
		return Client().AlarmPopup(warning);
	Log("SetName");
	Client().GetFirstNameSetting(name);
}

void Manager_UI_Opening::ClosePanel(CanvasGroup &panel)
{
	// Touches go at once, before the fade, so a second tap can't repeat the choice while the panel
	// is still visible.
	panel.SetReceivesTouches(false);
	m_TweenUI->SetTweenAlpha(&panel, true, 1, 0, 0, kFade, true);
}
