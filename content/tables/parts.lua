-- The words that race items and driver skills are put together from, with the two numbers that each one takes.
return {
  -- the object on the track: physicComp, physicComp_hold, physicComp_back
  body = {
    none = 0,
    drop = 1,     -- lies on the road behind the kart
    throw = 2,    -- flies in a bow: speed in m/s, height in m
    roll = 3,     -- rolls along the road: speed in m/s
    homing = 4,   -- follows the road to its target: speed in m/s
    carried = 5,  -- stays with the kart
  },
  -- who is meant: targetComp
  target = {
    self = 0,
    ahead = 1,     -- the next kart in front
    leader = 2,
    allAhead = 3,
    around = 4,    -- all within so many metres
    touched = 5,   -- whoever drives into it
    team = 6,      -- oneself and all of the own team
  },
  -- when it works: triggerComp
  trigger = {
    now = 0,
    touch = 1,
    delay = 2,     -- after so many seconds
    series = 3,    -- every so many seconds, so many times
    press = 4,     -- at each press of the button, at least so many seconds apart, for so many seconds
  },
  -- what happens to the target: the first number is the time in seconds unless it says otherwise
  effect = {
    speed = 1,       -- and the speed in km/h
    slow = 2,        -- and the part of the speed that is left
    spin = 3,
    stop = 4,
    freeze = 5,      -- and takes the held item away
    shield = 6,      -- and how many hits it stands
    invincible = 7,  -- and the speed in km/h
    disguise = 8,    -- and the speed in km/h
    cover = 9,       -- paint on the screen
    confuse = 10,    -- left is right
    coins = 11,      -- how many
    ghost = 12,      -- touches nothing and is touched by nothing
    leap = 13,       -- how high in m, and the speed in km/h
    charge = 14,     -- pushes others aside; and the speed in km/h
    steady = 15,     -- nothing slows
    nightmare = 16,  -- no nitro and no item
    blink = 17,      -- how far forward in m
  },
}
