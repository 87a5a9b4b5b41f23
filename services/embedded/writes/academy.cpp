// The academy. A recruit is the device's own draw, so the answer brings nothing.

#include "rules/academy.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler recruit(kRecruitWrite, [](WriteCall &write) {
	write.Require(bool(Recruit(write.Text("TargetIndex"), write.Text("TargetInstanceId"), write.Time("Time"))),
	              "no recruit is due, or there is no room");
});

const WriteHandler retire(kRetireWrite, [](WriteCall &write) {
	write.Require(Retire(write.List("RetireList"), write.Now), "a crew is locked or unknown");
});

} // namespace
