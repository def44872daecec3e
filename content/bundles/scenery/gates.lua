-- Start gates: two posts behind the walls, and a beam with a chequered board.
local aside = 11.8  -- metres from the middle of the road to a post
local function Gate(name, o)
  local parts = {}
  local function add(part) parts[#parts + 1] = part end
  for _, side in ipairs {-1, 1} do
    add {lathe = {0.5, -1, 0.42, 7.6}, steps = 7, at = {side * aside, 0, 0}, color = o.post, dark = o.postdark}
    add {lathe = {0.75, 7.6, 0, 8.5}, steps = 7, at = {side * aside, 0, 0}, color = o.cap}
    if o.lamp then
      add {lathe = {0.34, 4.6, 0.5, 5.5}, steps = 6, at = {side * (aside - 1.2), 0, 0}, color = "#fff3c0", dark = o.lamp, part = 2}
      add {tube = {0.07, side * aside, 5.6, 0, side * (aside - 1.4), 5.6, 0}, steps = 4, color = o.post, dark = o.postdark}
    end
    for i = 0, (o.bands or 0) - 1 do
      add {lathe = {0.52, 0.7 + i * 2, 0.5, 1.6 + i * 2}, steps = 7, at = {side * aside, 0, 0}, color = o.cap}
    end
  end
  add {tube = {0.34, -aside - 0.8, 6.85, 0, aside + 0.8, 6.85, 0}, steps = 6, color = o.post, dark = o.postdark}
  -- Between the chequers hangs the course's name.
  for _, face in ipairs {{-0.3, -90}, {0.3, 90}} do
    for i = 0, 15 do
      for row = 0, 1 do
        local x, tint = i - 7.5, (i + row) % 2 == 0 and "#ffffff" or "#22314f"
        if math.abs(x) > 5 then
          add {plane = {1, 0.9}, at = {x, 5.1 + row * 0.9, face[1]}, turn = {face[2], 0, 0}, color = tint, dark = tint, part = 2}
        end
      end
    end
  end
  Model(name)(parts)
end

Gate("nightgate", {post = "#c08a5c", postdark = "#6e4a44", cap = "#dfe8ff", lamp = "#ffb84d"})
Gate("frostgate", {post = "#ffffff", postdark = "#d5e2f6", cap = "#e0434a", bands = 3})
Gate("skygate", {post = "#fffaf4", postdark = "#e8cfdc", cap = "#ff8fa6", bands = 3})
Gate("baygate", {post = "#ffffff", postdark = "#d5e6f2", cap = "#ff6f61", bands = 3})
