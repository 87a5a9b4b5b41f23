#!/usr/bin/env bash
# random_play.sh BUILD FIRST LAST [FRAMES]: random play (tools/run/random_play.cpp) with each seed from FIRST to LAST,
# JOBS at a time. The seed also decides who plays, on what, and when. What a seed that fails has left, its log and
# the journey that replays it, stays in BUILD/random/SEED.
export build=$1 frames=${4:-60000} LP_NUM_THREADS=1

play_seed() {
	local seed=$1 folder=$build/random/$1
	RANDOM=$seed
	local accounts=(new captain captain veteran veteran veteran champion laureate rival old) platforms=(desktop desktop phone)
	local languages=(Eng Kor Deu Rus Jpn ChnT) screens=(1280x720 1280x720 2400x1080 1024x768)
	# Mostly around the turn of the samples' ranked season, else at any time of the year.
	local account=${accounts[RANDOM % 10]} hours=$((RANDOM % 3 ? 3600 + RANDOM % 1200 : RANDOM % 8760))
	mkdir -p "$folder"
	{
		# Who taps at random is soon poor; and the samples have been through their lessons.
		if [ $account != new ] && [ $account != old ]; then
			((RANDOM % 2)) && printf 'set MaterialList/[Index=Resource_%s]/Count 900000\n' 001 002 101 102 202 203
			((RANDOM % 6)) || echo "set PlayerData/CompleteTutorialIndex '[\"Tutorial_000\"]'"
		fi
		echo "start account=$account platform=${platforms[RANDOM % 3]} screen=${screens[RANDOM % 4]}" \
			"language=${languages[RANDOM % 6]} time=$(date -u -d "2025-12-01 +$hours hours" +%FT%R) seed=$seed board=open"
		echo "random $frames $seed"
	} >"$folder/journey.txt"
	if "$build/kelvarin" --pictures "$folder" --journey "$folder/journey.txt" >"$folder/report" 2>"$folder/log"; then
		rm "$folder"/{journey.txt,replay.txt,log}
	else
		echo "Seed $seed: $(grep -m1 -A12 -E '^[^ ]*journey.txt:|^the game and|^as it closed|Sanitizer|runtime error' "$folder/log" || echo it crashed)"
		return 1
	fi
}
export -f play_seed

seq "$2" "$3" | xargs -P "${JOBS:-$(nproc)}" -I{} bash -c 'play_seed {}'
failed=$?

reports=$(seq -f "$build/random/%.0f/report" "$2" "$3")
names() { sed -n "s/^$1 ([0-9]*): //p" $reports | tr ' ' '\n' | sort -u; }
echo "Frames played: $(awk '/^Frames played/ { all += $3 } END { print all + 0 }' $reports)"
echo "Windows reached:" $(names 'Windows reached')
echo "Popups not reached:" $(comm -23 <(names 'Popups not reached') <(names 'Windows reached'))
echo "Writes made:" $(names 'Writes made')
exit $failed
